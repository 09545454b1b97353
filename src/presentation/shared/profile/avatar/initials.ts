/** Keeps the two initials from joining into a word, as Persian letters would. */
const nonJoiner = '\u200c'

/** A letter that is a whole character: neither an accent nor a joiner follows it. */
const plainLetter = /^\p{L}(?![\p{M}\u200d])/u

// Created on first use: few names need it, and creating it would take a tenth of the application's start.
let characters: Intl.Segmenter | undefined

/** Returns the first characters of the first two words, as people see them: accents and emoji are not cut apart. */
export function initialsOf(name: string): string {
  const words = name.trim().split(/\s+/).slice(0, 2)
  return words.map((word) => firstCharacter(word).toLocaleUpperCase('en')).join(nonJoiner)
}

function firstCharacter(word: string): string {
  const letter = plainLetter.exec(word)
  if (letter) return letter[0]
  characters ??= new Intl.Segmenter()
  const [first] = characters.segment(word)
  return first?.segment ?? ''
}
