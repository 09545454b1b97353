import { isActiveAs, type UserWorkspace } from '@/domain/workspace/user_workspace'

/** Which program for whom. */
export interface AssignmentSubject {
  readonly programId: string
  readonly athleteId: string
  readonly categoryId: string
}

/** A program for an athlete. */
export interface NewAssignment extends AssignmentSubject {
  readonly name: string
  readonly startDate: Date
  /** Only flexible programs have one; the schedule tells it of others. */
  readonly endDate: Date | null
  /** What the athlete pays, in toman. */
  readonly amount: number
}

/** What coaches may ask for a program, in toman. */
export interface WorkoutPricing {
  /** The platform's share. */
  readonly commissionRatePercent: number
  /** The least amount that is not free. */
  readonly minimumPaidAmount: number
  readonly maximumAmount: number
}

/** How a program lies in the calendar when it starts on a given day. */
export interface AssignmentSchedule {
  readonly targetSessions: number | null
  readonly suggestedEndDate: Date | null
}

/**
 * The platform's share of an amount, both in whole toman: never less than one of what is paid, never more than all.
 * Counted in two parts, because the whole product can exceed what a number holds exactly.
 */
export function commissionOf(amount: number, commissionRatePercent: number): number {
  const basisPoints = Math.round(commissionRatePercent * 100)
  if (amount === 0 || basisPoints === 0) return 0
  const rest = amount % 10_000
  const share = ((amount - rest) / 10_000) * basisPoints + Math.floor((rest * basisPoints + 5000) / 10_000)
  return Math.min(Math.max(share, 1), amount)
}

/** Free, or between the least and the most that may be asked. */
export function isPermittedAmount(
  amount: number,
  { minimumPaidAmount, maximumAmount }: WorkoutPricing,
): boolean {
  return amount === 0 || (amount >= minimumPaidAmount && amount <= maximumAmount)
}

/** Who trains and coaches in a sport can give themselves a program there, while both memberships run. */
export function canAssignToSelf(workspaces: readonly UserWorkspace[], categoryId: string): boolean {
  const inSport = workspaces.filter((workspace) => workspace.categoryId === categoryId)
  return (['member', 'mentor'] as const).every((role) =>
    inSport.some((workspace) => isActiveAs(role, workspace)),
  )
}
