import type { MeasurementUploads } from '@/application/workout/records/measurement_uploads'
import { type Result, success } from '@/core/errors/result'
import type {
  BodyMeasurement,
  MeasuredValues,
  MeasurementOwner,
} from '@/domain/workout/records/body_measurement'
import type { BodyMeasurementRepository } from '@/domain/workout/records/body_measurement_repository'
import { within } from '@/platform/promises/within'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

interface MeasurementsOf {
  readonly accountId: string
  readonly categoryId: string
  readonly measurements: Pick<BodyMeasurementRepository, 'list' | 'find' | 'create' | 'delete'>
  readonly uploads: Pick<MeasurementUploads, 'pause' | 'findAttached' | 'discardAll' | 'reconcile'>
}

/** In milliseconds. */
const patience = 1000

/** What was measured of somebody's body, newest first. The question is a coach's athlete, or null for oneself. */
export class MeasurementsCubit extends PagedCubit<BodyMeasurement, string | null> {
  /** Shown also when it is too old for the first page. */
  private saved: { readonly id: string; readonly athleteId: string | null } | null = null

  constructor(private readonly of: MeasurementsOf) {
    const { categoryId, measurements } = of
    super({
      query: null,
      keyOf: ({ id }) => id,
      compare: (one, other) => other.date.getTime() - one.date.getTime() || (one.id < other.id ? 1 : -1),
      fetch: async (athleteId, cursor) => {
        const scope = { categoryId, athleteId }
        const page = await measurements.list(scope, cursor)
        if (!page.ok || cursor !== null) return page
        this.discardOrphans(athleteId)
        const { saved } = this
        const { items, next } = page.value
        if (saved?.athleteId !== athleteId || items.some(({ id }) => id === saved.id)) return page
        const found = await measurements.find(scope, saved.id)
        return found.ok ? success({ items: [...items, ...(found.value ? [found.value] : [])], next }) : found
      },
    })
  }

  /** How the files of a measurement are found. */
  readonly ownerOf = ({ id }: BodyMeasurement): MeasurementOwner => ({
    measurementId: id,
    categoryId: this.of.categoryId,
    athleteId: this.state.query ?? this.of.accountId,
  })

  /** Answers its id. */
  readonly add = async (date: Date, values: MeasuredValues): Promise<Result<string>> => {
    const { categoryId, measurements } = this.of
    const athleteId = this.state.query
    const added = await measurements.create({ categoryId, athleteId }, date, values)
    if (added.ok) this.saved = { id: added.value, athleteId }
    // Also after a failure: the answer can have been lost, and the next attempt is told that the day is taken.
    void this.load()
    return added
  }

  /** With its files, also those on their way. */
  readonly delete = async (measurement: BodyMeasurement): Promise<Result<void>> => {
    const { accountId, categoryId, measurements, uploads } = this.of
    const owner = this.ownerOf(measurement)
    // Another athlete may be chosen until the uploads rest.
    const athleteId = this.state.query
    await uploads.pause(accountId, owner)
    const hasFiles = measurement.attachmentCount > 0
    const attached = hasFiles ? uploads.findAttached(accountId, owner) : Promise.resolve([])
    // It has to be asked before, but may answer late.
    await within(patience, attached).catch(() => {})
    const deleted = await measurements.delete({ categoryId, athleteId }, measurement)
    if (!deleted.ok) return deleted
    void uploads.discardAll(accountId, owner, attached)
    if (measurement.id === this.saved?.id) this.saved = null
    this.change(measurement.id, () => null)
    return deleted
  }

  /** Files wait for measurements that were deleted elsewhere. */
  private discardOrphans(athlete: string | null): void {
    const { accountId, categoryId, uploads } = this.of
    const scope = { categoryId, athleteId: athlete ?? accountId }
    void uploads.reconcile(accountId, scope, () => !this.isClosed && this.state.query === athlete)
  }
}
