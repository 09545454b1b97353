/**
 * Limits a language value to Persian or English, checked only at compile time.
 */
export type Language = 'fa' | 'en'
