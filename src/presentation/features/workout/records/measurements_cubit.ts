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

/** In milliseconds: how long a deletion waits for the list of attached files. */
const patience = 1000

/** Somebody's body measurements, newest first. `query`: the id of a coach's athlete, or null for the user's own. */
export class MeasurementsCubit extends PagedCubit<BodyMeasurement, string | null> {
  /** The measurement that was added last. It is shown even if it is too old for the first page. */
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

  /** Identifies the measurement in requests for its photos and videos. */
  readonly ownerOf = ({ id }: BodyMeasurement): MeasurementOwner => ({
    measurementId: id,
    categoryId: this.of.categoryId,
    athleteId: this.state.query ?? this.of.accountId,
  })

  /** Returns the id of the new measurement. */
  readonly add = async (date: Date, values: MeasuredValues): Promise<Result<string>> => {
    const { categoryId, measurements } = this.of
    const athleteId = this.state.query
    const added = await measurements.create({ categoryId, athleteId }, date, values)
    if (added.ok) this.saved = { id: added.value, athleteId }
    // Loads the list even after a failure: if only the answer was lost, the day already has its measurement, and the
    // service refuses another one.
    void this.load()
    return added
  }

  /** Deletes the measurement with its files, including those that are being uploaded. */
  readonly delete = async (measurement: BodyMeasurement): Promise<Result<void>> => {
    const { accountId, categoryId, measurements, uploads } = this.of
    const owner = this.ownerOf(measurement)
    // Read before the wait, because the user may choose another athlete meanwhile.
    const athleteId = this.state.query
    await uploads.pause(accountId, owner)
    const hasFiles = measurement.attachmentCount > 0
    const attached = hasFiles ? uploads.findAttached(accountId, owner) : Promise.resolve([])
    // The list of files has to be requested before the deletion, which waits only a moment for it.
    await within(patience, attached).catch(() => {})
    const deleted = await measurements.delete({ categoryId, athleteId }, measurement)
    if (!deleted.ok) return deleted
    void uploads.discardAll(accountId, owner, attached)
    if (measurement.id === this.saved?.id) this.saved = null
    this.change(measurement.id, () => null)
    return deleted
  }

  /** Discards files that wait to be attached to measurements which were deleted elsewhere. */
  private discardOrphans(athlete: string | null): void {
    const { accountId, categoryId, uploads } = this.of
    const scope = { categoryId, athleteId: athlete ?? accountId }
    void uploads.reconcile(accountId, scope, () => !this.isClosed && this.state.query === athlete)
  }
}
