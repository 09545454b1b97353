import { isTrue, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { readPaymentReturnLink } from '@/domain/payments/payment_return_link'
import type { LaunchLink } from '@/platform/links/launch_link'
import type { Preferences } from '@/platform/preferences/preferences'

/** The payment for whose page the user has left the application. */
export interface ExpectedPayment {
  readonly accountId: string
  readonly paymentId: string
  readonly scope: string
}

/** What awaits the user of an account who comes back: a receipt, or the notice that it is another account's. */
export type ReturnedPayment = { paymentId: string; scope: string | null } | 'of_another_account'

const key = 'payment_return'

const readNote = orNull(
  object((field) => ({
    accountId: field('accountId', text),
    paymentId: field('paymentId', text),
    scope: field('scope', text),
    isTold: field('isTold', isTrue, false),
  })),
)

/**
 * Keeps in mind whose payment page has taken the application's place. The gateway leads back with a link, but people
 * also come by the browser's "back", or a day later. Neither link nor note says that anything was paid.
 */
export class PaymentReturn {
  private linked: string | null
  /** The last one that was answered: its note takes a moment to go. */
  private answered: string | null = null

  constructor(
    private readonly preferences: Preferences,
    link: LaunchLink,
  ) {
    this.linked = link.take(readPaymentReturnLink)
  }

  /** Without it the payment is found all the same, in the list of orders: a note that cannot be stored stops nobody. */
  async expect(payment: ExpectedPayment): Promise<void> {
    this.answered = null
    await this.preferences.set(key, JSON.stringify(payment))
  }

  async forget(): Promise<void> {
    await this.preferences.remove(key)
  }

  /** Answers each return once: the receipt to the account that has paid, and one notice to any other before. */
  async take(accountId: string): Promise<ReturnedPayment | null> {
    const stored = this.preferences.getString(key)
    const note = stored === null ? null : parseJson(stored, readNote)
    const paymentId = this.linked ?? note?.paymentId
    if (!paymentId || paymentId === this.answered) return null
    const noted = note?.paymentId === paymentId ? note : null
    if (noted && noted.accountId !== accountId) {
      if (noted.isTold) return null
      await this.preferences.set(key, JSON.stringify({ ...noted, isTold: true }))
      return 'of_another_account'
    }
    this.linked = null
    this.answered = paymentId
    if (noted) await this.forget()
    return { paymentId, scope: noted?.scope ?? null }
  }
}
