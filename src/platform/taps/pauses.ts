/** The shortest time in which people notice something new and tap it, in milliseconds. */
export const reaction = 500
/** The longest time between the taps of a double tap, in milliseconds. For what people tap again and again. */
export const doubleTap = 250
