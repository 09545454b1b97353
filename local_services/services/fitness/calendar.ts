import type { Schedule, Session } from './program_tree.ts'

// Days are texts such as 2026-03-21. They are counted in UTC, where every day has 24 hours.

const dayMilliseconds = 86_400_000

/** Returns the day in the time zone of this computer, which is usually that of the users, too. */
export function dayAt(time: number): string {
  const date = new Date(time)
  const digits = [date.getFullYear(), date.getMonth() + 1, date.getDate()]
  return digits.map((part, index) => String(part).padStart(index === 0 ? 4 : 2, '0')).join('-')
}

export const addDays = (day: string, days: number): string =>
  new Date(Date.parse(day) + days * dayMilliseconds).toISOString().slice(0, 10)

export const daysBetween = (from: string, to: string): number =>
  (Date.parse(to) - Date.parse(from)) / dayMilliseconds

/** 1 is Sunday. */
export const weekdayOf = (day: string): number => new Date(day).getUTCDay() + 1

/** One planned training of a session. */
export interface Target {
  sessionId: string
  /** Counts how often the same session has been planned so far, starting with 1. */
  ordinal: number
  date: string | null
}

export interface Plan extends Schedule {
  startDate: string
  sessions: Pick<Session, 'id' | 'weekOffset' | 'dayOfWeek' | 'orderIndex'>[]
}

/** Returns all planned trainings in their order; null for flexible programs, which plan none. */
export function targetsOf(plan: Plan): Target[] | null {
  const { scheduleType, startDate, intervalDays, repeatWeeks, rotationCount } = plan
  const sessions = plan.sessions.toSorted((one, other) => one.orderIndex - other.orderIndex)
  const inTurn = (count: number, dateOf: (index: number) => string | null) =>
    sessions.length === 0
      ? []
      : Array.from({ length: count }, (_, index) => ({
          sessionId: sessions[index % sessions.length]?.id ?? '',
          ordinal: Math.floor(index / sessions.length) + 1,
          date: dateOf(index),
        }))

  if (scheduleType === 'Flexible') return null
  if (scheduleType === 'Rotating') return inTurn((rotationCount ?? 1) * sessions.length, () => null)
  const weeks = repeatWeeks ?? 1
  if (scheduleType === 'Interval') {
    const days = intervalDays ?? 1
    return inTurn(Math.ceil((weeks * 7) / days), (index) => addDays(startDate, index * days))
  }
  // A cycle has as many weeks as the sessions are spread over. It is repeated until the program ends.
  const cycle = Math.max(0, ...sessions.map(({ weekOffset }) => weekOffset)) + 1
  return sessions
    .flatMap(({ id, weekOffset, dayOfWeek }) => {
      const untilFirst = ((dayOfWeek ?? 1) - weekdayOf(startDate) + 7) % 7
      const times = Math.max(0, Math.ceil((weeks - weekOffset) / cycle))
      return Array.from({ length: times }, (_, index) => ({
        sessionId: id,
        ordinal: index + 1,
        date: addDays(startDate, untilFirst + 7 * (weekOffset + index * cycle)),
      }))
    })
    .toSorted((one, other) => one.date.localeCompare(other.date))
}

/** Returns the last day of the schedule; null for programs that have no fixed end. */
export function endOf({ scheduleType, repeatWeeks }: Schedule, startDate: string): string | null {
  const hasWeeks = scheduleType === 'Weekly' || scheduleType === 'Interval'
  return hasWeeks ? addDays(startDate, 7 * (repeatWeeks ?? 1) - 1) : null
}
