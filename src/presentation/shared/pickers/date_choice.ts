import { toCalendarDate } from '@/core/formats/format_date'
import type { Language } from '@/core/texts/language'
import { deviceTime } from '@/platform/calendar/device_time'
import { type CalendarDay, type CalendarSystem, calendarSystemOf } from './calendar_system'

const yearsOffered = 101

/** A date that is chosen part by part in the user's calendar, no later than a limit. */
export class DateChoice {
  readonly system: CalendarSystem
  readonly selected: Partial<CalendarDay>
  /** Begins with the year of the limit and goes back from there. */
  readonly years: readonly number[]
  private readonly limit: CalendarDay

  constructor(
    private readonly language: Language,
    value: Date | null,
    private readonly lastDate: Date = deviceTime(),
    /** The parts that the user has chosen while the date is still incomplete. */
    parts: Partial<CalendarDay> = {},
  ) {
    this.system = calendarSystemOf(language)
    this.selected = value ? this.system.read(value) : parts
    this.limit = this.system.read(lastDate)
    this.years = Array.from({ length: yearsOffered }, (_, index) => this.limit.year - index)
  }

  /** The days of the selected month. */
  get days(): readonly number[] {
    const length = this.system.monthLength(this.selected.year ?? this.limit.year, this.selected.month ?? 1)
    return Array.from({ length }, (_, index) => index + 1)
  }

  /**
   * The date with one part changed, at local midnight; a day that the month lacks becomes its last one. Null while
   * another part has still to be chosen.
   */
  with(part: Partial<CalendarDay>): Date | null {
    const { year, month, day } = { ...this.selected, ...part }
    if (year === undefined || month === undefined || day === undefined) return null
    return this.system.toDate({ year, month, day: Math.min(day, this.system.monthLength(year, month)) })
  }

  /** Whether the date is on a later day than the limit. */
  isTooLate(date: Date): boolean {
    return date > this.system.toDate(this.limit)
  }

  /** The limit as year/month/day. */
  get limitLabel(): string {
    return toCalendarDate(this.lastDate, this.language)
  }
}
