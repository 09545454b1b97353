/** A program for an athlete. Sent again with the same key, it answers the assignment that was made the first time. */
export interface NewAssignment {
  readonly programId: string
  readonly athleteId: string
  readonly categoryId: string
  readonly name: string
  readonly startDate: Date
  /** Only flexible programs have one; the schedule tells it of others. */
  readonly endDate: Date | null
  /** What the athlete pays, in toman. */
  readonly amount: number
  readonly idempotencyKey: string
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
