import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type { WorkoutOrder } from '../orders/workout_order'
import type { DashboardScope } from './dashboard_snapshot'

/** Something has happened that may have changed these dashboards of an account. */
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

/** What the account is in an assignment. Of whom nothing is known, may be the account. */
export function rolesOf(
  accountId: string,
  { coachId, athleteId }: Pick<CountedEntity, 'coachId' | 'athleteId'>,
): WorkspaceRoleType[] {
  const roles = { member: athleteId ?? accountId, mentor: coachId ?? accountId }
  return (['member', 'mentor'] as const).filter((role) => roles[role] === accountId)
}

/** As much of a program, an assignment or an order as is known, to tell which numbers its change concerns. */
export interface CountedEntity {
  readonly id: string
  readonly categoryId?: string | null
  /** Of a program, which counts in all sports of the group. */
  readonly groupId?: string | null
  readonly status?: string | null
  readonly isArchived?: boolean | null
  readonly coachId?: string | null
  readonly athleteId?: string | null
  /** Of an order: how it stood when it was last seen. */
  readonly orderProjection?: string | null
  /** Of an order: a payment has begun. */
  readonly awaitingOrderOutcome?: boolean | null
}

export type DashboardMutation =
  'programCreated' | 'programEdited' | 'programChanged' | 'programDeleted' | 'assignment' | 'order'

interface Mutation {
  readonly accountId: string
  readonly before: CountedEntity | null
  readonly after: CountedEntity | null
  /** If the caller knows it. */
  readonly categoryId?: string
}

/** The dashboards that a change has made old. `categoriesOf`: those of a group which the account coaches. */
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

/** Only programs that can be given to athletes are counted. Null when that is not known. */
function isCounted(program: CountedEntity | null): boolean | null {
  if (!program?.status) return null
  return program.status.toLowerCase() === 'active' && program.isArchived !== true
}

type SeenOrder = Pick<WorkoutOrder, 'id' | 'status' | 'assignmentStatus' | 'lastPaymentOutcome'>

/** What to remember of an order, and whether it has moved since it was last seen. */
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
