export const scheduleTypes = ['Flexible', 'Weekly', 'Interval', 'Rotating'] as const

/** When the sessions of a program take place. Each type of schedule uses only some of the numbers. */
export interface ProgramSchedule {
  readonly scheduleType: string
  /** Days from one session to the next, for "Interval". */
  readonly intervalDays: number | null
  /** For "Weekly" and "Interval". */
  readonly repeatWeeks: number | null
  /** For "Rotating". */
  readonly rotationCount: number | null
}

/** Removes numbers that the schedule's type does not use: the form hides them, so they would be saved unseen. */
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

/** The values of `dayOfWeek` in the order in which forms offer them: from Saturday on. */
export const weekdays = [7, 1, 2, 3, 4, 5, 6] as const

/** Returns the text key of a day's name. In programs, Sunday is 1 and Saturday 7; in the keys, Saturday is 0. */
export function weekdayKey(dayOfWeek: number): string {
  return `workout.editor.day_${((dayOfWeek % 7) + 7) % 7}`
}
