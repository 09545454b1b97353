import { isActiveAs, type UserWorkspace } from '@/domain/workspace/user_workspace'

/** Which program is assigned to which athlete, and in which sport. */
export interface AssignmentSubject {
  readonly programId: string
  readonly athleteId: string
  readonly categoryId: string
}

/** A program that a coach is about to assign to an athlete. */
export interface NewAssignment extends AssignmentSubject {
  readonly name: string
  readonly startDate: Date
  /** Only for flexible programs. The end of all others follows from their schedule. */
  readonly endDate: Date | null
  /** What the athlete pays, in toman. */
  readonly amount: number
}

/** What coaches may ask for a program, in toman. */
export interface WorkoutPricing {
  /** The platform's share. */
  readonly commissionRatePercent: number
  /** The lowest price, apart from 0 for free programs. */
  readonly minimumPaidAmount: number
  readonly maximumAmount: number
}

/** The number of sessions and the end of a program that starts on a given day. */
export interface AssignmentSchedule {
  readonly targetSessions: number | null
  readonly suggestedEndDate: Date | null
}

/**
 * Returns the platform's share of an amount, both in whole toman: at least 1 if there is a commission, and never more
 * than the amount. It is calculated in two parts, because the full product can be too large to be exact.
 */
export function commissionOf(amount: number, commissionRatePercent: number): number {
  const basisPoints = Math.round(commissionRatePercent * 100)
  if (amount === 0 || basisPoints === 0) return 0
  const rest = amount % 10_000
  const share = ((amount - rest) / 10_000) * basisPoints + Math.floor((rest * basisPoints + 5000) / 10_000)
  return Math.min(Math.max(share, 1), amount)
}

/** Whether a coach may ask this price: 0, or an amount between the minimum and the maximum. */
export function isPermittedAmount(
  amount: number,
  { minimumPaidAmount, maximumAmount }: WorkoutPricing,
): boolean {
  return amount === 0 || (amount >= minimumPaidAmount && amount <= maximumAmount)
}

/** Whether users can assign programs to themselves: they need active memberships as athlete and coach in the sport. */
export function canAssignToSelf(workspaces: readonly UserWorkspace[], categoryId: string): boolean {
  const inSport = workspaces.filter((workspace) => workspace.categoryId === categoryId)
  return (['member', 'mentor'] as const).every((role) =>
    inSport.some((workspace) => isActiveAs(role, workspace)),
  )
}
