import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import { UnansweredFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { type Result, valueOr } from '@/core/errors/result'
import {
  type CountedEntity,
  type DashboardMutation,
  dashboardsAfter,
  observeOrder,
} from '@/domain/workout/dashboards/dashboard_change'
import type { OrderFilter, WorkoutOrder } from '@/domain/workout/orders/workout_order'
import type { DashboardEntitiesDao } from './dashboard_entities_dao'
import type { DashboardStore } from './dashboard_store'

interface InvalidatorSources {
  readonly store: Pick<DashboardStore, 'invalidate'>
  readonly entities: DashboardEntitiesDao
  readonly accounts: Pick<AuthStateManager, 'captureSession'>
  /** Returns in which sports of a group the account is a coach. */
  readonly coachedIn: (accountId: string, groupId: string) => readonly string[]
  readonly guard: Pick<Guard, 'runAsync' | 'runBoundary'>
}

/**
 * Finds out which dashboards are outdated by the account's changes. Only these are told, because a needless refresh
 * makes a dashboard flicker. Errors in here never reach the caller.
 */
export class DashboardInvalidator {
  constructor(private readonly sources: InvalidatorSources) {}

  /** Runs `work`. If the service has accepted its change, or may have, tells the affected dashboards. */
  async run<T>(
    mutation: DashboardMutation,
    about: { categoryId?: string; entityId?: string },
    work: () => Promise<Result<T>>,
    describe: (answer: T) => CountedEntity | null = () => null,
  ): Promise<Result<T>> {
    const { store, coachedIn } = this.sources
    const accountId = AccountContext.currentId
    const { entityId, categoryId } = about
    const before = entityId === undefined ? null : await this.find(accountId, entityId)
    const answer = await work()
    if (answer.ok || answer.failure instanceof UnansweredFailure) {
      const after = answer.ok ? describe(answer.value) : null
      await this.remember(accountId, after ? [after] : [])
      const changes = dashboardsAfter(mutation, { accountId, before, after, categoryId }, (groupId) =>
        coachedIn(accountId, groupId),
      )
      for (const change of changes) await store.invalidate(change)
    }
    return answer
  }

  /** Remembers the programs, assignments or orders in the service's answer. */
  async remembering<T>(
    asked: Promise<Result<T>>,
    describe: (answer: T) => readonly CountedEntity[],
  ): Promise<Result<T>> {
    const accountId = AccountContext.currentId
    const answer = await asked
    if (answer.ok) await this.remember(accountId, describe(answer.value))
    return answer
  }

  /** Notes that a payment has begun, because its outcome will change the numbers. */
  expectOutcome(orderId: string): Promise<void> {
    return this.remember(AccountContext.currentId, [{ id: orderId, awaitingOrderOutcome: true }])
  }

  /** Orders can also be changed by the payment service or by the other side, which shows only in the list of orders. */
  async observeOrders(orders: readonly WorkoutOrder[], filter: OrderFilter): Promise<void> {
    const accountId = AccountContext.currentId
    const { entities, store } = this.sources
    await this.quietly('observeOrders', async () => {
      const known = await entities.find(
        accountId,
        orders.map(({ id }) => id),
      )
      const observed = orders.map((order) => {
        const before = known.get(order.id)
        const { seen, hasMoved } = observeOrder(order, before)
        const categoryId = filter.categoryId ?? before?.categoryId
        return { seen: { ...seen, categoryId }, hasMoved }
      })
      await this.remember(
        accountId,
        observed.map(({ seen }) => seen),
      )
      const moved = observed.filter(({ hasMoved }) => hasMoved)
      for (const categoryId of new Set(moved.map(({ seen }) => seen.categoryId ?? null))) {
        await store.invalidate({ accountId, categoryId, roles: [filter.role] })
      }
    })
  }

  private async find(accountId: string, id: string): Promise<CountedEntity | null> {
    const found = await this.sources.guard.runAsync(() => this.sources.entities.find(accountId, [id]), {
      context: 'DashboardInvalidator.readMutationScope',
    })
    return valueOr(found, null)?.get(id) ?? null
  }

  private async remember(accountId: string, seen: readonly CountedEntity[]): Promise<void> {
    await this.quietly('rememberMutationScope', async () => {
      if (this.sources.accounts.captureSession(accountId))
        await this.sources.entities.remember(accountId, seen)
    })
  }

  private quietly(operation: string, work: () => Promise<void>): Promise<void> {
    return this.sources.guard.runBoundary(work, `DashboardInvalidator.${operation}`)
  }
}
