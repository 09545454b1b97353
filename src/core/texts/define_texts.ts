/** One row of the text table: what a screen shows in Persian and in English. */
export type TextRow = readonly [persian: string, english: string]

/** A family of texts by key. A row that lacks a language does not compile. */
export function defineTexts<K extends string>(rows: Record<K, TextRow>): Record<K, TextRow> {
  return rows
}
