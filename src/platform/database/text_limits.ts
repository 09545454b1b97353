/** The least and the most UTF-16 units that a column's text may have. */
export type TextLimits<Columns> = {
  readonly [Name in keyof Columns]?: readonly [least: number, most: number]
}

/**
 * Returns a message that names the columns whose texts are too short or too long; null if all fit. The texts themselves
 * are left out, because they can be phone numbers or private words.
 */
export function explainMisfits<Columns>(
  limits: TextLimits<Columns> | undefined,
  row: { readonly [Name in keyof Columns]?: unknown },
): string | null {
  const misfits: string[] = []
  for (const column in limits) {
    const range = limits[column]
    const value = row[column]
    if (!range || typeof value !== 'string') continue
    const [least, most] = range
    if (value.length < least || value.length > most)
      misfits.push(`${column} takes ${least} to ${most} characters`)
  }
  return misfits.length > 0 ? misfits.join(', ') : null
}
