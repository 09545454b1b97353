/** In milliseconds: nobody sees something new and presses it sooner. */
export const reaction = 500
/** In milliseconds: what a double tap takes at most, for what people tap again and again. */
export const doubleTap = 250
