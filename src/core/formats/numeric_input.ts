/** The text with Persian and Arabic digits, and the Arabic decimal separator, as ASCII characters, each in its place. */
export function normalizeNumericInput(text: string): string {
  return text.replace(/[۰-۹٠-٩٫]/g, (character) =>
    character === '٫' ? '.' : String(character.charCodeAt(0) & 0xf),
  )
}

/**
 * The number that a text says, also with Persian digits, and with a comma or a slash for its point, as some keyboards
 * have it. Null for everything that is no number, and for "1,500": nobody knows whether that is a thousand or one.
 */
export function parseDecimal(text: string): number | null {
  const typed = normalizeNumericInput(text).trim().replace('،', ',')
  const plain = typed.replace(/[,/]/, '.')
  const isNumber = /^[+-]?(\d+\.?\d*|\.\d+)$/.test(plain) && !/\d,\d{3}$/.test(typed)
  return isNumber ? Number(plain) : null
}

/** The bare digits of a whole amount, or null when the text holds a character that no such amount has. */
export function normalizeGroupedWholeAmount(text: string): string | null {
  if (/[^0-9۰-۹٠-٩,٬\s]/.test(text)) return null
  return normalizeNumericInput(text).replace(/[,٬\s]/g, '')
}

/** The whole amount that a text says; null when it says none, or one too large to be exact. */
export function parseGroupedWholeAmount(text: string | null | undefined): number | null {
  const digits = normalizeGroupedWholeAmount(text ?? '')
  if (!digits) return null
  const amount = Number(digits)
  return Number.isSafeInteger(amount) ? amount : null
}
