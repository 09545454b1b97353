/** A password that somebody chooses, with the rules that it has to keep. Nothing of it is trimmed. */
export class NewPassword {
  constructor(readonly value: string) {}

  /** The text that tells the first broken rule; null when the password will do. */
  get violationKey():
    | 'warnings.password_required'
    | 'errors.password_too_short'
    | 'errors.password_too_long'
    | null {
    if (this.value.trim() === '') return 'warnings.password_required'
    if (this.value.length < 8) return 'errors.password_too_short'
    return this.value.length > 100 ? 'errors.password_too_long' : null
  }

  matches(other: string): boolean {
    return other === this.value
  }
}
