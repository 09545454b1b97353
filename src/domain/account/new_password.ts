/** A password that the user chooses, with the rules that it must meet. Leading and trailing spaces are part of it. */
export class NewPassword {
  constructor(readonly value: string) {}

  /** The key of the text that explains the first broken rule; null if the password is valid. */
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
