import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import { PaymentPaidDomainEvent } from '@/domain/payments/payment_paid_domain_event'
import { PaymentRepository } from '@/domain/payments/payment_repository'
import type { PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import type { Preferences } from '@/platform/preferences/preferences'
import type { PaymentRemoteDataSource } from './payment_remote_data_source'

export class PaymentRepositoryImpl extends PaymentRepository {
  constructor(
    private readonly remote: PaymentRemoteDataSource,
    private readonly preferences: Preferences,
    private readonly events: DomainEventPublisher,
    private readonly guard: Guard,
  ) {
    super()
  }

  create(payment: Parameters<PaymentRepository['create']>[0]) {
    return this.run('create', () => this.remote.create(payment))
  }

  read(paymentId: string) {
    return this.run('read', async () => this.observed(await this.remote.read(paymentId)))
  }

  check(paymentId: string) {
    return this.run('check', async () => this.observed(await this.remote.check(paymentId)))
  }

  findByKey(key: string) {
    return this.run('findByKey', async () => {
      const payment = await this.remote.findByKey(key)
      return payment && this.observed(payment)
    })
  }

  /** Publishes an event when a payment is seen to be paid, unless the last such event was about the same payment. */
  private async observed(payment: PaymentSnapshot): Promise<PaymentSnapshot> {
    const accountId = AccountContext.currentId
    const key = `payment:${accountId}:last-observed-paid`
    if (payment.status === 'paid' && this.preferences.getString(key) !== payment.paymentId) {
      this.events.publish(new PaymentPaidDomainEvent(accountId, payment.paymentId))
      // If this cannot be stored, the event is published again later, which does no harm.
      await this.preferences.set(key, payment.paymentId)
    }
    return payment
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: `PaymentRepository.${operation}` })
  }
}
