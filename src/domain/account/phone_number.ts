export class PhoneNumber {
  constructor(
    /** With its plus sign: "+98". */
    readonly countryCode: string,
    /** The national number, digits only. */
    readonly number: string,
  ) {}

  /** As the services expect it: "+989123456789". */
  get fullNumber(): string {
    return this.countryCode + this.number
  }

  get isValid(): boolean {
    return (this.countryCode === '+98' ? /^9\d{9}$/ : /^\d+$/).test(this.number)
  }

  equals(other: unknown): boolean {
    return (
      other instanceof PhoneNumber && other.countryCode === this.countryCode && other.number === this.number
    )
  }
}
