/** The text with Persian and Arabic digits, and the Arabic decimal separator, as ASCII characters. */
export function normalizeNumericInput(text: string): string {
  return text.replace(/[۰-۹٠-٩٫]/g, (character) =>
    character === '٫' ? '.' : String(character.charCodeAt(0) & 0xf),
  )
}

/** The number that a text says, also with Persian digits; null for an empty one and for everything that is no number. */
export function parseDecimal(text: string): number | null {
  const plain = normalizeNumericInput(text).trim()
  return /^[+-]?(\d+\.?\d*|\.\d+)$/.test(plain) ? Number(plain) : null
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
