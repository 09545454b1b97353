import { AccountContext } from '@/core/context/account_context'
import { defaultErrorMapper } from '@/core/errors/default_error_mapper'
import { type Failure, ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { flatResult, type Result } from '@/core/errors/result'
import { type PaymentAttempt, PaymentAttemptRepository } from '@/domain/payments/payment_attempt'
import { type PaymentAttemptDao, PaymentAttemptException } from './payment_attempt_dao'

export class PaymentAttemptRepositoryImpl extends PaymentAttemptRepository {
  constructor(
    private readonly attempts: PaymentAttemptDao,
    private readonly guard: Guard,
  ) {
    super()
  }

  read(scope: string) {
    return this.run('read', (accountId) => this.attempts.read(accountId, scope))
  }

  claim(scope: string, attempt: PaymentAttempt) {
    return this.run('claim', (accountId) => this.attempts.claim(accountId, scope, attempt))
  }

  save(scope: string, attempt: PaymentAttempt) {
    return this.run('save', (accountId) => this.attempts.save(accountId, scope, attempt))
  }

  clear(scope: string, key: string) {
    return this.run('clear', (accountId) => this.attempts.clear(accountId, scope, key))
  }

  async withLock<T>(action: () => Promise<Result<T>>): Promise<Result<T>> {
    return flatResult(await this.run('withLock', (accountId) => this.attempts.withLock(accountId, action)))
  }

  refreshLock() {
    return this.run('refreshLock', (accountId) => this.attempts.refreshLock(accountId))
  }

  private run<T>(operation: string, action: (accountId: string) => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(() => action(AccountContext.currentId), {
      context: `PaymentAttemptRepository.${operation}`,
      onError: toFailure,
    })
  }
}

function toFailure(error: unknown): Failure {
  if (!(error instanceof PaymentAttemptException)) return defaultErrorMapper(error)
  const { code } = error
  const isChanged = code === 'payment.attempt_changed'
  return new ValidationFailure(
    isChanged ? 'financial.pending_attempt' : 'financial.operation_in_progress',
    undefined,
    code,
  )
}
