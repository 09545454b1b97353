import type { TextKey } from '@/core/texts/text_table'

const wellKnown: ReadonlySet<string> = new Set([
  ...['password', 'password1', 'password12', 'passw0rd', 'letmein1', 'welcome1', 'iloveyou', 'iloveyou1'],
  ...['sunshine1', 'football1', 'qwerty', 'qwerty123', 'qwertyui', 'asdfghjk', 'asdfgh123'],
  ...['11111111', '12345678', '123456789', '1234567890', '87654321'],
  ...['tavora', 'tavora123'],
])

/** The password that protects a key backup, with the rules that it must meet. The pages trim the typed text first. */
export class BackupPassword {
  constructor(readonly value: string) {}

  /** The key of the text that explains the first broken rule; null if the password may be used. */
  get violationKey(): TextKey | null {
    const { value } = this
    if (value.trim() === '') return 'warnings.password_required'
    if (value.length < 8) return 'label.backup_password_min_length'
    if (value.length > 128) return 'label.backup_password_too_long'
    if (hasSteadyStep(value)) return 'label.backup_password_too_predictable'
    if (wellKnown.has(value.toLowerCase())) return 'label.backup_password_well_known'
    return countCharacterClasses(value) < 2 ? 'label.backup_password_needs_variety' : null
  }
}

/** Whether the text is one repeated character, or a straight run up or down ("abcdefgh", "87654321"). */
function hasSteadyStep(text: string): boolean {
  const step = text.charCodeAt(1) - text.charCodeAt(0)
  if (Math.abs(step) > 1) return false
  for (let i = 2; i < text.length; i++) {
    if (text.charCodeAt(i) - text.charCodeAt(i - 1) !== step) return false
  }
  return true
}

/** The classes are letters of any script, digits of any script, and everything else. */
function countCharacterClasses(text: string): number {
  return [/\p{L}/u, /\p{Nd}/u, /[^\p{L}\p{Nd}]/u].filter((characters) => characters.test(text)).length
}
