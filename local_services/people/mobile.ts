import { Refusal } from '../frame/refusal.ts'

/** Refuses a number unless it has the form that clients send: "+", country code and national number, without spaces. */
export function readMobile(mobile: string): string {
  if (!/^\+\d{8,15}$/.test(mobile)) throw new Refusal('security.verification.format_invalid')
  if (mobile.startsWith('+98') && !/^\+989\d{9}$/.test(mobile)) {
    throw new Refusal('security.verification.invalid_number')
  }
  return mobile
}
