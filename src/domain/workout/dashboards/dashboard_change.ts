import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type { WorkoutOrder } from '../orders/workout_order'
import type { DashboardScope } from './dashboard_snapshot'

/** Something has happened that may have changed the numbers on these dashboards of an account. */
export interface DashboardChange {
  readonly accountId: string
  /** Null for all sports. */
  readonly categoryId: string | null
  readonly roles: readonly WorkspaceRoleType[]
}

export function concerns(change: DashboardChange, { accountId, categoryId, role }: DashboardScope): boolean {
  return (
    change.accountId === accountId &&
    (change.categoryId === null || change.categoryId === categoryId) &&
    change.roles.includes(role)
  )
}

/** Returns the account's roles in an assignment. If the coach or the athlete is not known, it may be the account. */
export function rolesOf(
  accountId: string,
  { coachId, athleteId }: Pick<CountedEntity, 'coachId' | 'athleteId'>,
): WorkspaceRoleType[] {
  const roles = { member: athleteId ?? accountId, mentor: coachId ?? accountId }
  return (['member', 'mentor'] as const).filter((role) => roles[role] === accountId)
}

/** What is known of a program, an assignment or an order, to find the dashboards whose numbers it changes. */
export interface CountedEntity {
  readonly id: string
  readonly categoryId?: string | null
  /** Only for programs, which count in all sports of their group. */
  readonly groupId?: string | null
  readonly status?: string | null
  readonly isArchived?: boolean | null
  readonly coachId?: string | null
  readonly athleteId?: string | null
  /** Only for orders: the state in which the order was last seen. */
  readonly orderProjection?: string | null
  /** Only for orders: a payment has begun, and its outcome is not known yet. */
  readonly awaitingOrderOutcome?: boolean | null
}

export type DashboardMutation =
  'programCreated' | 'programEdited' | 'programChanged' | 'programDeleted' | 'assignment' | 'order'

interface Mutation {
  readonly accountId: string
  readonly before: CountedEntity | null
  readonly after: CountedEntity | null
  /** The sport, if the caller knows it. */
  readonly categoryId?: string
}

/**
 * Returns the dashboards whose numbers are outdated after a change. `categoriesOf`: the group's sports in which the
 * account coaches.
 */
export function dashboardsAfter(
  mutation: DashboardMutation,
  { accountId, before, after, categoryId }: Mutation,
  categoriesOf: (groupId: string) => readonly string[],
): DashboardChange[] {
  if (!changesCounts(mutation, before, after)) return []
  const known = (name: 'categoryId' | 'groupId' | 'coachId' | 'athleteId') => after?.[name] ?? before?.[name]
  const category = categoryId ?? before?.categoryId ?? after?.categoryId ?? null
  if (mutation === 'assignment' || mutation === 'order') {
    const roles = rolesOf(accountId, { coachId: known('coachId'), athleteId: known('athleteId') })
    return [{ accountId, categoryId: category, roles }]
  }
  const groupId = known('groupId')
  const ofGroup = groupId ? categoriesOf(groupId) : [category]
  return (ofGroup.length > 0 ? ofGroup : [null]).map((id) => ({
    accountId,
    categoryId: id,
    roles: ['mentor'],
  }))
}

function changesCounts(
  mutation: DashboardMutation,
  before: CountedEntity | null,
  after: CountedEntity | null,
): boolean {
  const [was, is] = [isCounted(before), isCounted(after)]
  switch (mutation) {
    case 'programCreated':
      return is !== false
    case 'programDeleted':
      return was !== false
    case 'programEdited':
    case 'programChanged':
      return was === null || is === null || was !== is
    default:
      return true
  }
}

/** Whether dashboards count the program: only if it can be assigned to athletes. Null if that is not known. */
function isCounted(program: CountedEntity | null): boolean | null {
  if (!program?.status) return null
  return program.status.toLowerCase() === 'active' && program.isArchived !== true
}

type SeenOrder = Pick<WorkoutOrder, 'id' | 'status' | 'assignmentStatus' | 'lastPaymentOutcome'>

/** Returns what to remember of an order, and whether its state has changed since it was last seen. */
export function observeOrder(
  { id, status, lastPaymentOutcome, assignmentStatus }: SeenOrder,
  before: CountedEntity | undefined,
): { seen: CountedEntity; hasMoved: boolean } {
  const projection = [status, lastPaymentOutcome, assignmentStatus].map(String).join('/')
  const isSettled = status !== 'PendingPayment' || lastPaymentOutcome !== null
  const wasAwaited = before?.awaitingOrderOutcome === true
  const known = before?.orderProjection ?? projection
  return {
    seen: { id, orderProjection: projection, awaitingOrderOutcome: wasAwaited && !isSettled },
    hasMoved: known !== projection || (wasAwaited && isSettled),
  }
}
