/** One Persian or Arabic letter is enough: such a text reads well only from the right. */
export const isRightToLeft = (text: string): boolean => /[\u0600-\u06FF]/.test(text)
