import { DomainEvent } from '@/domain/events/domain_event'

/** Published when the service first reports a payment as paid. The event can be repeated for the same payment. */
export class PaymentPaidDomainEvent extends DomainEvent {
  constructor(
    readonly accountId: string,
    readonly paymentId: string,
  ) {
    super()
  }
}
