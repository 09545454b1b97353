import { isTrue, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { readPaymentReturnLink } from '@/domain/payments/payment_return_link'
import type { LaunchLink } from '@/platform/links/launch_link'
import type { Preferences } from '@/platform/preferences/preferences'

/** The payment whose page has replaced the application in the browser. */
export interface ExpectedPayment {
  readonly accountId: string
  readonly paymentId: string
  readonly scope: string
}

/** What users see when they return from a payment page: a receipt, or a notice that another account has paid. */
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
 * Remembers whose payment page has replaced the application. The gateway leads back with a link, but users also return
 * with the browser's "back", or a day later. Neither the link nor the stored note proves that anything was paid.
 */
export class PaymentReturn {
  private linked: string | null
  /** The last payment that `take` has returned. It must not be found again while its note is being removed. */
  private answered: string | null = null

  constructor(
    private readonly preferences: Preferences,
    link: LaunchLink,
  ) {
    this.linked = link.take(readPaymentReturnLink)
  }

  /** Notes the payment before its page opens. Without the note, the user still finds it in the list of orders. */
  async expect(payment: ExpectedPayment): Promise<void> {
    this.answered = null
    await this.preferences.set(key, JSON.stringify(payment))
  }

  async forget(): Promise<void> {
    await this.preferences.remove(key)
  }

  /**
   * Returns each payment once, to the account that has made it, or to any account if that is unknown. Another account
   * that asks before gets one notice.
   */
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
