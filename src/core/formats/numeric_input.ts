/**
 * Replaces Persian and Arabic digits, and the Arabic decimal separator, with ASCII characters. The length stays the
 * same.
 */
export function normalizeNumericInput(text: string): string {
  return text.replace(/[۰-۹٠-٩٫]/g, (character) =>
    character === '٫' ? '.' : String(character.charCodeAt(0) & 0xf),
  )
}

/**
 * Reads a number, also with Persian digits, and with a comma or a slash as the decimal point, as on some keyboards.
 * Returns null for any other text, and for "1,500", which could mean 1500 or 1.5.
 */
export function parseDecimal(text: string): number | null {
  const typed = normalizeNumericInput(text).trim().replace('،', ',')
  const plain = typed.replace(/[,/]/, '.')
  const isNumber = /^[+-]?(\d+\.?\d*|\.\d+)$/.test(plain) && !/[1-9]\d*,\d{3}$/.test(typed)
  return isNumber ? Number(plain) : null
}

/** Returns the digits of a whole amount without separators; null if the text contains other characters. */
export function normalizeGroupedWholeAmount(text: string): string | null {
  if (/[^0-9۰-۹٠-٩,٬\s]/.test(text)) return null
  return normalizeNumericInput(text).replace(/[,٬\s]/g, '')
}

/** Reads a whole amount. Returns null if the text is not a whole amount, or if the amount is too large to be exact. */
export function parseGroupedWholeAmount(text: string | null | undefined): number | null {
  const digits = normalizeGroupedWholeAmount(text ?? '')
  if (!digits) return null
  const amount = Number(digits)
  return Number.isSafeInteger(amount) ? amount : null
}
