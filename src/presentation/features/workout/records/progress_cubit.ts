import type { Failure } from '@/core/errors/failure'
import type { MeasurementProgress } from '@/domain/workout/records/body_measurement'
import type {
  BodyMeasurementRepository,
  RecordScope,
} from '@/domain/workout/records/body_measurement_repository'
import type { MeasurementField } from '@/domain/workout/records/measurement_field'
import { Cubit } from '@/platform/state_holders/cubit'
import type { CalendarSystem } from '@/presentation/shared/pickers/calendar_system'

/** In months. */
const lengths = { months3: 3, months6: 6, year: 12 } as const

export const measurementPeriods = ['months3', 'months6', 'year', 'custom'] as const
export type MeasurementPeriod = (typeof measurementPeriods)[number]

export interface ProgressState {
  readonly field: MeasurementField
  readonly period: MeasurementPeriod
  /** Local midnights of the first and the last day. */
  readonly from: Date
  readonly to: Date
  /** Null until it is known. */
  readonly progress: MeasurementProgress | null
  readonly isLoading: boolean
  readonly failure: Failure | null
}

interface ProgressOf {
  readonly scope: RecordScope
  readonly measurements: Pick<BodyMeasurementRepository, 'getProgress'>
  /** The calendar in which months are counted. */
  readonly calendar: CalendarSystem
  /** Local midnight of the last day that a measurement can have. */
  readonly today: () => Date
}

/** How the values of one field have changed over a period. */
export class ProgressCubit extends Cubit<ProgressState> {
  constructor(private readonly of: ProgressOf) {
    super({
      ...{ field: 'weightKg', period: 'months3', ...lastMonths(3, of) },
      ...{ progress: null, isLoading: false, failure: null },
    })
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('load')
    const { period } = this.state
    // The page may have stayed open over midnight.
    if (period !== 'custom') this.patch(lastMonths(lengths[period], this.of))
    if (!this.isPossible) return
    this.patch({ isLoading: true, failure: null })
    const { field, from, to } = this.state
    const { scope, measurements } = this.of
    const answer = await measurements.getProgress(scope, field, { from, to })
    if (!wanted()) return
    if (answer.ok) this.patch({ progress: answer.value, isLoading: false })
    else this.patch({ isLoading: false, failure: answer.failure })
  }

  readonly selectField = (field: MeasurementField): Promise<void> => this.ask({ field })

  readonly selectPeriod = async (period: MeasurementPeriod): Promise<void> => {
    if (period !== 'custom') return this.ask({ period })
    // The days stay the same, and so does what is shown.
    const { isLoading, failure, progress } = this.state
    this.patch({ period })
    if (isLoading || failure || !progress) await this.load()
  }

  readonly selectDays = (days: { from?: Date; to?: Date }): Promise<void> =>
    this.ask({ period: 'custom', ...days })

  /** Whether the days are a period that can be requested. */
  readonly isRange = ({ from, to }: Pick<ProgressState, 'from' | 'to'>): boolean =>
    from <= to && to <= this.of.today()

  private get isPossible(): boolean {
    return this.isRange(this.state)
  }

  private ask(question: Partial<ProgressState>): Promise<void> {
    this.patch({ ...question, progress: null, isLoading: false, failure: null })
    return this.load()
  }
}

function lastMonths(count: number, { today, calendar }: ProgressOf) {
  const to = today()
  return { from: monthsBefore(to, count, calendar), to }
}

/** Returns the same day `count` months earlier, or the last day of that month if it is shorter. */
export function monthsBefore(date: Date, count: number, calendar: CalendarSystem): Date {
  const { year, month, day } = calendar.read(date)
  const months = year * 12 + month - 1 - count
  const then = { year: Math.floor(months / 12), month: (months % 12) + 1 }
  return calendar.toDate({ ...then, day: Math.min(day, calendar.monthLength(then.year, then.month)) })
}
