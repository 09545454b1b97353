/** Keeps the letters of two words from joining into a new word, as Persian ones would. */
const nonJoiner = '\u200c'

// Making one takes longer than all the rest, and lists show many names.
const characters = new Intl.Segmenter()

/** The first characters of the first two words, as people see them: an accent or an emoji is no half. */
export function initialsOf(name: string): string {
  const words = name.trim().split(/\s+/).slice(0, 2)
  const firsts = words.flatMap((word) => [...characters.segment(word)].slice(0, 1))
  return firsts.map(({ segment }) => segment.toLocaleUpperCase('en')).join(nonJoiner)
}
