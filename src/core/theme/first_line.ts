/**
 * Styles for a text in a single line, which is cut off with "…". A Persian line is cut off on the left, where an
 * English word would lose its beginning. So an element with `data-mixed` is cut off after a whole word, without "…".
 */
export const firstLine = {
  display: 'block',
  overflow: 'hidden',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
  '&[data-mixed="true"]': { maxHeight: '1lh', whiteSpace: 'normal', overflowWrap: 'anywhere' },
} as const

/** Whether part of a Persian text runs from left to right: English words, or numbers with signs between them. */
export const isMixed = (text: string): boolean =>
  /\p{Script=Arabic}/u.test(text) && /\p{Script=Latin}|\p{Nd}[ ()+×*–-]+\p{Nd}/u.test(text)
