/*
 * Keeps withdrawals and lets them progress with the clock, without a timer or a stored status.
 * `auditOf` derives the steps reached so far from the times of creation and cancellation,
 * `statusOf` takes the last of them, and `isActive` and `sumOf` build on that. `createWithdrawal`
 * stores a withdrawal after checking it against an authorization, the limits, other active
 * withdrawals and the balance. The balance needs both sides: released earnings from `sale.ts` less
 * what `sumOf` counts as taken.
 */
import { randomUUID } from 'node:crypto'
import { found, Refusal } from '../../frame/refusal.ts'
import type { Frame } from '../../frame/service.ts'
import type { State } from '../../frame/state.ts'
import { coach } from '../../people/first_people.ts'
import { availableOf } from './sale.ts'

/** The permission to withdraw one amount to one bank account. */
interface Authorization {
  userId: string
  bankAccountId: string
  maskedIban: string
  amountRial: number
  /**
   * Must equal the idempotency key of the withdrawal that uses this permission.
   */
  key: string
  /**
   * In milliseconds since the epoch; at this very moment the permission no longer holds.
   */
  expiresAt: number
}

export interface Withdrawal {
  id: string
  userId: string
  /** The idempotency key of the client's request. */
  key: string
  bankAccountId: string
  maskedIban: string
  amountRial: number
  createdAt: number
  /**
   * Null unless cancelled. Steps after this time are not reached.
   */
  cancelledAt: number | null
}

type Place = Pick<Frame, 'state' | 'now'>

const minute = 60_000

/** In rial. */
export const limits = { least: 500_000, most: 2_000_000_000 }

/** The statuses of a withdrawal that is not cancelled, and how many milliseconds after its creation it reaches them. */
const steps = [
  { status: 'Requested', after: 0 },
  { status: 'Approved', after: 3 * minute },
  { status: 'Processing', after: 4 * minute },
  { status: 'Completed', after: 5 * minute },
] as const

/**
 * The keys are the `authorization` texts that clients send.
 */
export const authorizationsIn = (state: State) => state.table<Authorization>('withdrawal_authorizations')

function withdrawalsIn({ state, now }: Place): Map<string, Withdrawal> {
  const earlier = (digit: number, daysAgo: number, rest: Partial<Withdrawal>): [string, Withdrawal] => {
    const id = `6a1d0000-0000-4000-8000-00000000050${digit}`
    return [
      id,
      {
        id,
        userId: coach.id,
        key: id,
        bankAccountId: '6a1d0000-0000-4000-8000-000000000401',
        maskedIban: 'IR********************5678',
        amountRial: 120_000_000,
        createdAt: now() - daysAgo * 24 * 60 * minute,
        cancelledAt: null,
        ...rest,
      },
    ]
  }
  // The first two are long past the last step and so completed; the third was cancelled a minute
  // after its creation. Together they take 205,000,000 rial of the coach's earnings.
  return state.table<Withdrawal>('withdrawals', [
    earlier(1, 70, {}),
    earlier(2, 30, { amountRial: 85_000_000 }),
    earlier(3, 29, { cancelledAt: now() - 29 * 24 * 60 * minute + minute }),
  ])
}

/**
 * In order of time, with a cancellation at the end, because `statusOf` reads the last entry. Four
 * and a half minutes after creation this gives 'Requested', 'Approved' and 'Processing'; cancelled
 * after two minutes, it stays at 'Requested' and 'Cancelled'.
 */
export const auditOf = ({ now }: Place, { createdAt, cancelledAt }: Withdrawal) =>
  [
    ...steps
      .map(({ status, after }) => ({ action: status as string, at: createdAt + after }))
      .filter(({ at }) => at <= (cancelledAt ?? now())),
    ...(cancelledAt === null ? [] : [{ action: 'Cancelled', at: cancelledAt }]),
  ] satisfies { action: string; at: number }[]

export const statusOf = (place: Place, withdrawal: Withdrawal): string =>
  auditOf(place, withdrawal).at(-1)?.action ?? 'Requested'

/** The user's withdrawals, newest first. */
export const withdrawalsOf = (place: Place, userId: string): Withdrawal[] =>
  [...withdrawalsIn(place).values()]
    .filter((withdrawal) => withdrawal.userId === userId)
    .sort((one, other) => other.createdAt - one.createdAt)

export const isActive = (place: Place, withdrawal: Withdrawal): boolean =>
  !['Completed', 'Cancelled'].includes(statusOf(place, withdrawal))

/**
 * Searches only the user's own withdrawals, so the id of another user's is treated like an unknown
 * one.
 */
export const findWithdrawal = (place: Place, userId: string, id: string): Withdrawal =>
  found(withdrawalsOf(place, userId).find((withdrawal) => withdrawal.id === id))

/** Creates a withdrawal. A repeated key returns the one that was created with it. */
export function createWithdrawal(
  place: Place,
  userId: string,
  { authorization, key, amountRial }: { authorization: string; key: string; amountRial: number },
): Withdrawal {
  const own = withdrawalsOf(place, userId)
  // Comes before the other checks: on a repetition, the withdrawal made the first time could
  // itself still be active, or the authorization could have expired.
  const known = own.find((withdrawal) => withdrawal.key === key)
  if (known) return known
  const granted = authorizationsIn(place.state).get(authorization)
  const isGranted =
    granted?.userId === userId &&
    granted.key === key &&
    granted.amountRial === amountRial &&
    granted.expiresAt > place.now()
  if (!granted || !isGranted) throw new Refusal('financial_intent_invalid', 422)
  // Both limits are themselves allowed.
  if (amountRial < limits.least || amountRial > limits.most)
    throw new Refusal('withdrawal_invalid_amount', 422)
  if (own.some((withdrawal) => isActive(place, withdrawal)))
    throw new Refusal('withdrawal_already_active', 409)
  // `availableOf` does not subtract withdrawals, so this must. With 300,000,000 released and
  // 205,000,000 taken, up to 95,000,000 can be withdrawn.
  if (amountRial > availableOf(place, userId) - sumOf(place, userId).all)
    throw new Refusal('wallet_insufficient_available_balance', 422)
  // The bank account comes from the authorization; the request does not name one.
  const { bankAccountId, maskedIban } = granted
  const withdrawal: Withdrawal = {
    id: randomUUID(),
    userId,
    key,
    bankAccountId,
    maskedIban,
    amountRial,
    createdAt: place.now(),
    cancelledAt: null,
  }
  withdrawalsIn(place).set(withdrawal.id, withdrawal)
  return withdrawal
}

/** Returns the sum of the user's withdrawals in rial, without cancelled ones, and the part still being processed. */
export function sumOf(place: Place, userId: string): { all: number; active: number } {
  const taken = withdrawalsOf(place, userId).filter(({ cancelledAt }) => cancelledAt === null)
  const sum = (withdrawals: Withdrawal[]) =>
    withdrawals.reduce((total, { amountRial }) => total + amountRial, 0)
  // The active part is contained in `all`, so the difference between them is what has been
  // completed.
  return { all: sum(taken), active: sum(taken.filter((withdrawal) => isActive(place, withdrawal))) }
}
