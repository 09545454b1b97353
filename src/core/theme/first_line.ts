/**
 * Styles of a text in one line, with "…" where it is cut. A browser cuts what stands last in sight, and of English
 * words in a Persian line those are the first ones. So a line with `data-mixed` ends after a whole word instead.
 */
export const firstLine = {
  display: 'block',
  overflow: 'hidden',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
  '&[data-mixed="true"]': { maxHeight: '1lh', whiteSpace: 'normal', overflowWrap: 'anywhere' },
} as const

/** Whether some of a Persian text runs from the left: English words, or numbers with signs between them. */
export const isMixed = (text: string): boolean =>
  /\p{Script=Arabic}/u.test(text) && /\p{Script=Latin}|\p{Nd}[ ()+×*–-]+\p{Nd}/u.test(text)
