/**
 * One row of the text table: what a screen shows in Persian and in English.
 *
 * - `{name}` is replaced by a value. Numbers get the language's digits.
 * - `{name:,}` groups the digits of a number, as amounts need it: "12,500".
 * - `{name:minute|minutes}` is the word that belongs to the number: the first form for one, the second for many.
 */
export type TextRow = readonly [persian: string, english: string]

type InBraces<Text extends string> = Text extends `${string}{${infer Inside}}${infer Rest}`
  ? Inside | InBraces<Rest>
  : never
type NameIn<Inside> = Inside extends `${infer Name}:${string}` ? Name : Inside
type CountedIn<Inside> = Inside extends `${infer Name}:${string}|${string}` ? Name : never

/** The values that a text must be given; those that choose a form are numbers. */
export type TextValues<Text extends string> = Record<NameIn<InBraces<Text>> & string, string | number> &
  Record<CountedIn<InBraces<Text>> & string, number>

/** Where a placeholder has something behind its name that is neither of the two notations. */
type Incomplete<Text extends string> = Extract<
  Exclude<InBraces<Text>, `${string}:,` | `${string}:${string}|${string}`>,
  `${string}:${string}`
>

/** A family of texts by key. A row that lacks a language, or a word that lacks a form, does not compile. */
export function defineTexts<const Rows extends Record<string, TextRow>>(
  rows: Rows & {
    [Key in keyof Rows]: Incomplete<Rows[Key][number]> extends never
      ? unknown
      : 'A word that belongs to a number needs both forms: {n:minute|minutes}'
  },
): Rows {
  return rows
}
