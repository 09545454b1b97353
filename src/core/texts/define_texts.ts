/**
 * One row of the text table: a text in Persian and in English.
 *
 * - `{name}` is replaced by a value. Numbers get the language's digits.
 * - `{name:,}` groups the digits of a number, as amounts need it: "12,500".
 * - `{name:minute|minutes}` is the noun that belongs to the number, in singular or plural.
 */
export type TextRow = readonly [persian: string, english: string]

type InBraces<Text extends string> = Text extends `${string}{${infer Inside}}${infer Rest}`
  ? Inside | InBraces<Rest>
  : never
type NameIn<Inside> = Inside extends `${infer Name}:${string}` ? Name : Inside
type CountedIn<Inside> = Inside extends `${infer Name}:${string}|${string}` ? Name : never

/** The values that a text needs. A value that decides between singular and plural has to be a number. */
export type TextValues<Text extends string> = Record<NameIn<InBraces<Text>> & string, string | number> &
  Record<CountedIn<InBraces<Text>> & string, number>

/** Placeholders with a colon after the name that have neither of the two valid forms. */
type Incomplete<Text extends string> = Extract<
  Exclude<InBraces<Text>, `${string}:,` | `${string}:${string}|${string}`>,
  `${string}:${string}`
>

/** Defines texts by their keys. It does not compile if a text lacks a language, or a noun its plural. */
export function defineTexts<const Rows extends Record<string, TextRow>>(
  rows: Rows & {
    [Key in keyof Rows]: Incomplete<Rows[Key][number]> extends never
      ? unknown
      : 'A word that belongs to a number needs both forms: {n:minute|minutes}'
  },
): Rows {
  return rows
}
