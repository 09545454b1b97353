export const scheduleTypes = ['Flexible', 'Weekly', 'Interval', 'Rotating'] as const

/** When the sessions of a program take place. Each type uses some of the numbers only. */
export interface ProgramSchedule {
  readonly scheduleType: string
  /** Days from one session to the next, for "Interval". */
  readonly intervalDays: number | null
  /** For "Weekly" and "Interval". */
  readonly repeatWeeks: number | null
  /** For "Rotating". */
  readonly rotationCount: number | null
}

/** The schedule without numbers that its type does not use: a form hides them, and they would be saved unseen. */
export function usedSchedule(schedule: ProgramSchedule): ProgramSchedule {
  const { scheduleType, intervalDays, repeatWeeks, rotationCount } = schedule
  const isInterval = scheduleType === 'Interval'
  return {
    scheduleType,
    intervalDays: isInterval ? intervalDays : null,
    repeatWeeks: isInterval || scheduleType === 'Weekly' ? repeatWeeks : null,
    rotationCount: scheduleType === 'Rotating' ? rotationCount : null,
  }
}

/** The days of a weekly program as forms offer them, from Saturday on. */
export const weekdays = [7, 1, 2, 3, 4, 5, 6] as const

/** The key of a day's name. Programs count the days from Sunday as 1, these texts from Saturday as 0. */
export function weekdayKey(dayOfWeek: number): string {
  return `workout.editor.day_${((dayOfWeek % 7) + 7) % 7}`
}
