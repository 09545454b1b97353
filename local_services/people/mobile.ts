import { Refusal } from '../frame/refusal.ts'

/** The number as clients send it: country code and national number without a space. */
export function readMobile(mobile: string): string {
  if (!/^\+\d{8,15}$/.test(mobile)) throw new Refusal('security.verification.format_invalid')
  if (mobile.startsWith('+98') && !/^\+989\d{9}$/.test(mobile)) {
    throw new Refusal('security.verification.invalid_number')
  }
  return mobile
}
