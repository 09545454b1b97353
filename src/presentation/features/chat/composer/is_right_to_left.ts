/** One Persian or Arabic letter is enough: such a text reads well only from the right. */
export const isRightToLeft = (text: string): boolean => /[\u0600-\u06FF]/.test(text)

/** Its lines run in different directions, so each has to find its own. */
export const runsBothWays = (text: string): boolean =>
  new Set(text.split('\n').filter(hasDirection).map(isRightToLeft)).size > 1

/** Emojis and signs have none: the field keeps that of its hint, and the caret its side. */
export const hasDirection = (text: string): boolean => /\p{L}/u.test(text)
