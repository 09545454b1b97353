import { toCalendarDate } from '@/core/extensions/date_time_helper'
import type { Language } from '@/core/texts/translate'
import { type CalendarDay, type CalendarSystem, calendarSystemOf } from './calendar_system'

const yearsOffered = 101
/** Somebody who has not said a year yet is more likely to be 25 than to be born today. */
const yearsBeforeLimit = 25

/** A date that is chosen part by part in the user's calendar, no later than a limit. */
export class DateChoice {
  readonly system: CalendarSystem
  readonly selected: Partial<CalendarDay>
  /** The limit's year first. */
  readonly years: readonly number[]
  private readonly limit: CalendarDay

  constructor(
    private readonly language: Language,
    value: Date | null,
    private readonly lastDate: Date = new Date(),
  ) {
    this.system = calendarSystemOf(language)
    this.selected = value ? this.system.read(value) : {}
    this.limit = this.system.read(lastDate)
    this.years = Array.from({ length: yearsOffered }, (_, index) => this.limit.year - index)
  }

  /** The days of the selected month. */
  get days(): readonly number[] {
    const length = this.system.monthLength(this.selected.year ?? this.limit.year, this.selected.month ?? 1)
    return Array.from({ length }, (_, index) => index + 1)
  }

  /** The date with one part changed, at local midnight; a day that the month lacks becomes its last one. */
  with(part: Partial<CalendarDay>): Date {
    const { year = this.limit.year - yearsBeforeLimit, month = 1, day = 1 } = { ...this.selected, ...part }
    return this.system.toDate({ year, month, day: Math.min(day, this.system.monthLength(year, month)) })
  }

  /** Whether the date's day lies behind the limit's. */
  isTooLate(date: Date): boolean {
    return date > this.system.toDate(this.limit)
  }

  /** The limit as year/month/day. */
  get limitLabel(): string {
    return toCalendarDate(this.lastDate, this.language)
  }
}
