import { formatNumber } from '@/core/formats/format_number'
import type { TextKey } from '@/core/texts/text_table'
import type { Translate } from '@/core/texts/translate'
import { type ProgramSchedule, usedSchedule } from '@/domain/workout/programs/program_schedule'

export const scheduleLabels: Readonly<Record<string, TextKey>> = {
  Flexible: 'workout.schedule.flexible',
  Weekly: 'workout.schedule.weekly',
  Interval: 'workout.schedule.interval',
  Rotating: 'workout.schedule.rotating',
}

/** When a program's sessions take place, in one line. */
export function describeSchedule(translate: Translate, schedule: ProgramSchedule): string {
  const { scheduleType, repeatWeeks, intervalDays, rotationCount } = usedSchedule(schedule)
  const counted = (key: TextKey, value: number | null) =>
    value !== null && `${translate.get(key)}: ${formatNumber(value, translate.language)}`
  return [
    translate.get(scheduleLabels[scheduleType] ?? 'workout.schedule.flexible'),
    counted('workout.preview.repeat_weeks', repeatWeeks),
    counted('workout.preview.interval_days', intervalDays),
    counted('workout.preview.rotation_count', rotationCount),
  ]
    .filter(Boolean)
    .join(' · ')
}
