import { object, orNull, parseJson, text } from '@/core/json/json_reader'
import type { Preferences } from '@/platform/preferences/preferences'

/** The payment for whose page the user has left the application. */
export interface ExpectedPayment {
  readonly accountId: string
  readonly paymentId: string
  readonly scope: string
}

const key = 'payment_return'

const readExpected = orNull(
  object<ExpectedPayment>((field) => ({
    accountId: field('accountId', text),
    paymentId: field('paymentId', text),
    scope: field('scope', text),
  })),
)

/**
 * Keeps in mind whose payment page has taken the application's place. A browser may come back without the link that
 * names the payment: by its "back", or after it was closed.
 */
export class PaymentReturn {
  constructor(private readonly preferences: Preferences) {}

  get expected(): ExpectedPayment | null {
    const stored = this.preferences.getString(key)
    return stored === null ? null : parseJson(stored, readExpected)
  }

  /** Without it the payment is found all the same, in the list of orders: a note that cannot be stored stops nobody. */
  async expect(payment: ExpectedPayment): Promise<void> {
    await this.preferences.set(key, JSON.stringify(payment))
  }

  async forget(): Promise<void> {
    await this.preferences.remove(key)
  }
}
