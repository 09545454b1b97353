/** Keeps the letters of two words from joining into a new word, as Persian ones would. */
const nonJoiner = '\u200c'

/** A letter that is a whole character: no accent follows, and nothing joins it to the next one. */
const plainLetter = /^\p{L}(?![\p{M}\u200d])/u

// Only few names need it, and making it takes a tenth of the application's start.
let characters: Intl.Segmenter | undefined

/** The first characters of the first two words, as people see them: an accent or an emoji is no half. */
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
