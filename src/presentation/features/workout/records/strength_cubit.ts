import type { Failure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type {
  MovementStrength,
  MovementStrengthList,
  OneRepMax,
  OneRepMaxRepository,
} from '@/domain/workout/records/one_rep_max'
import { Cubit } from '@/platform/state_holders/cubit'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

export interface StrengthState {
  /** Null for the user's own records, and as long as a coach has chosen nobody. */
  readonly athleteId: string | null
  readonly categories: NonNullable<MovementStrengthList['categories']>
  /** The category whose movements are shown. */
  readonly movementCategoryId: string | null
  /** One page of movements; null until it has loaded. */
  readonly movements: readonly MovementStrength[] | null
  /** Counts from 1. */
  readonly page: number
  readonly hasMore: boolean
  readonly isLoading: boolean
  /** Why the last requested page could not be loaded. */
  readonly failure: Failure | null
}

const nothing: StrengthState = {
  ...{ athleteId: null, categories: [], movementCategoryId: null, movements: null },
  ...{ page: 1, hasMore: false, isLoading: false, failure: null },
}

interface StrengthOf {
  readonly categoryId: string
  /** Coaches see the records of their athletes, and have to choose one first. */
  readonly isCoach: boolean
  readonly records: OneRepMaxRepository
  readonly now: () => Date
}

/** Somebody's records of the most that they can lift once, movement by movement. */
export class StrengthCubit extends Cubit<StrengthState> {
  private wantedPage = 1

  constructor(private readonly of: StrengthOf) {
    super(nothing)
  }

  readonly load = (): Promise<void> => this.look(1)

  readonly chooseAthlete = (athleteId: string): Promise<void> => {
    this.emit({ ...nothing, athleteId })
    return this.look(1)
  }

  readonly selectCategory = (movementCategoryId: string): Promise<void> => {
    const { athleteId, categories } = this.state
    this.emit({ ...nothing, athleteId, categories, movementCategoryId })
    return this.look(1)
  }

  readonly turnTo = async (page: number): Promise<void> => {
    if (!this.state.isLoading) await this.look(page)
  }

  /** Requests the page again that could not be loaded. */
  readonly retry = (): Promise<void> => this.look(this.wantedPage)

  readonly add = async ({ movementId }: MovementStrength, valueKg: number): Promise<Result<string>> => {
    const { records, isCoach, now } = this.of
    const record = { movementId, valueKg, measuredAtUtc: now(), isCoachReported: isCoach }
    const added = await records.create(this.scope, record)
    if (added.ok) void this.look(this.state.page)
    return added
  }

  /** All values of a movement, newest first. */
  readonly createHistory = ({ movementId }: MovementStrength) => {
    const { scope } = this
    return new PagedCubit<OneRepMax>({
      query: null,
      keyOf: ({ id }) => id,
      fetch: (_, cursor) => this.of.records.listHistory(scope, movementId, cursor),
    })
  }

  private get scope() {
    return { categoryId: this.of.categoryId, athleteId: this.state.athleteId }
  }

  private async look(page: number): Promise<void> {
    if (this.of.isCoach && !this.state.athleteId) return
    const wanted = this.begin('look')
    this.wantedPage = page
    this.patch({ isLoading: true, failure: null })
    const found = await this.of.records.listMovements(this.scope, this.state.movementCategoryId, page)
    if (!wanted()) return
    if (!found.ok) return this.patch({ isLoading: false, failure: found.failure })
    const { items, next, categories, movementCategoryId } = found.value
    this.patch({
      ...{ movements: items, page, hasMore: next !== null, isLoading: false },
      categories: categories ?? this.state.categories,
      movementCategoryId: movementCategoryId ?? this.state.movementCategoryId,
    })
  }
}
