/** The shortest time in which people notice something new and tap it, in milliseconds. */
export const reaction = 500
/** In milliseconds: the longest pause within a double tap. Used where people tap repeatedly on purpose. */
export const doubleTap = 250
