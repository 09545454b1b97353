import { DomainEvent } from '@/domain/events/domain_event'

/** The service has said that a payment is paid: told once, when this device first hears of it. */
export class PaymentPaidDomainEvent extends DomainEvent {
  constructor(
    readonly accountId: string,
    readonly paymentId: string,
  ) {
    super()
  }
}
