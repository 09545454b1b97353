import type { Observable } from 'rxjs'
import type { Failure } from '@/core/errors/failure'
import { mapResult, type Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { MovementCategory, WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import type { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface MovementLibraryState {
  /** Null until they are known. */
  readonly categories: readonly MovementCategory[] | null
  /** The category whose movements are shown. */
  readonly selectedId: string | null
  /** One page of movements; null until it has loaded. */
  readonly movements: readonly WorkoutMovement[] | null
  /** Counts from 1. */
  readonly page: number
  readonly hasMore: boolean
  readonly isLoading: boolean
  /** Something is being changed, or the uses of a movement are being counted. */
  readonly isSaving: boolean
  /** Why the categories or the movements could not be loaded. */
  readonly failure: Failure | null
}

interface MovementLibrary {
  /** The sport of the workspace, not a category of movements. */
  readonly categoryId: string
  readonly movements: Pick<
    WorkoutMovementRepository,
    | 'countReferences'
    | 'create'
    | 'createCategory'
    | 'delete'
    | 'deleteAttachment'
    | 'deleteCategory'
    | 'list'
    | 'listCategories'
    | 'rename'
    | 'renameCategory'
    | 'setPrimaryAttachment'
  >
  /** Pauses the movement's upload. Resolves when it has stopped. */
  readonly pauseUpload: (movementId: string) => Promise<void>
  /** Discards the uploads for movements that were deleted. */
  readonly reconcileUploads: () => Promise<void>
  /** Emits movements that uploads have changed; null if a movement's new state is not known, or if it was deleted. */
  readonly changes?: Observable<WorkoutMovement | null>
}

/** How many movements the service returns on a page at most. */
const fullPage = 100

/**
 * A coach's movements, page by page, to edit or to pick. Pages are cached until something in their category changes, or
 * until `load` is called.
 */
export class MovementLibraryCubit extends Cubit<MovementLibraryState, Notice> {
  private readonly seen = new Map<string, Page<WorkoutMovement, number>>()
  private wantedPage = 1

  constructor(private readonly library: MovementLibrary) {
    super({
      categories: null,
      selectedId: null,
      movements: null,
      page: 1,
      hasMore: false,
      isLoading: false,
      isSaving: false,
      failure: null,
    })
    this.own(
      library.changes?.subscribe((movement) => {
        if (movement) this.replace(movement)
        else if (this.state.selectedId) void this.look(this.state.selectedId, this.wantedPage, { anew: true })
      }),
    )
  }

  /** For views that use a library again. Loads it only if it has not loaded yet, or if the last request has failed. */
  readonly open = async (): Promise<void> => {
    if (!this.state.isLoading && (this.state.categories === null || this.state.failure)) await this.retry()
  }

  /** Loads the categories and the first page of the selected one. What is shown stays until the answers come. */
  readonly load = async (): Promise<void> => {
    const wanted = this.begin('look')
    this.seen.clear()
    this.patch({ isLoading: true, failure: null })
    void this.library.reconcileUploads()
    const found = await this.library.movements.listCategories(this.library.categoryId)
    if (!wanted()) return
    if (!found.ok) return this.patch({ isLoading: false, failure: found.failure })
    const [first] = found.value
    const selected = found.value.find(({ id }) => id === this.state.selectedId) ?? first
    this.patch({ categories: found.value })
    if (selected) await this.look(selected.id, 1)
    else this.patch({ ...nothing, isLoading: false })
  }

  readonly select = (movementCategoryId: string): Promise<void> => this.look(movementCategoryId, 1)

  /** Opens another page of the selected category. */
  readonly turnTo = async (page: number): Promise<void> => {
    const { selectedId, isLoading } = this.state
    if (selectedId && !isLoading) await this.look(selectedId, page)
  }

  /** Requests again what could not be loaded. */
  readonly retry = async (): Promise<void> => {
    const { categories, selectedId } = this.state
    if (categories && selectedId) await this.look(selectedId, this.wantedPage)
    else await this.load()
  }

  readonly createCategory = async (name: string): Promise<Result<MovementCategory>> => {
    const created = await this.change((movements, library) => movements.createCategory(library, name))
    if (created.ok) {
      const categories = [...(this.state.categories ?? []), created.value]
      this.patch({ categories: categories.toSorted((one, other) => one.orderId - other.orderId) })
      void this.look(created.value.id, 1)
    } else if (created.failure.messageKey === 'workout.movement.category_duplicate') void this.load()
    return created
  }

  readonly renameCategory = async ({ id }: MovementCategory, name: string): Promise<Result<unknown>> => {
    const renamed = await this.change((movements, library) => movements.renameCategory(library, id, name))
    if (renamed.ok) this.changeCategory(id, () => renamed.value)
    return renamed
  }

  /** Afterwards, no category is selected. */
  readonly deleteCategory = async ({ id }: MovementCategory): Promise<void> => {
    const deleted = await this.change((movements, library) => movements.deleteCategory(library, id))
    if (!deleted.ok) return this.announce(errorNotice(deleted.failure))
    // Discards the answer to a running request, because no category is selected any more.
    this.begin('look')
    const categories = this.state.categories?.filter((one) => one.id !== id) ?? null
    this.patch({ ...nothing, categories, isLoading: false, failure: null })
  }

  /** Creates a movement in the selected category. */
  readonly create = async (name: string): Promise<Result<WorkoutMovement>> => {
    const { selectedId: movementCategoryId } = this.state
    const created = await this.change((movements, library) =>
      movements.create(library, { name, movementCategoryId }),
    )
    if (!created.ok) {
      // The movement exists already: the answer to an earlier attempt was lost, for example.
      const isThere = created.failure.messageKey === 'workout.movement.duplicate'
      if (isThere && movementCategoryId) void this.look(movementCategoryId, this.state.page, { anew: true })
      return created
    }
    const { movementCategoryId: id } = created.value
    this.changeCategory(id, (one) => ({ ...one, movementCount: one.movementCount + 1 }))
    this.touch(id)
    const { selectedId, movements, page } = this.state
    if (selectedId !== id || !movements) return created
    if (movements.length < fullPage) this.patch({ movements: [...movements, created.value] })
    if (movements.length + 1 >= fullPage) void this.look(id, page, { anew: true })
    return created
  }

  readonly rename = async ({ movementId }: WorkoutMovement, name: string): Promise<Result<unknown>> => {
    const renamed = await this.change((movements, library) => movements.rename(library, movementId, name))
    if (renamed.ok) this.replace(renamed.value)
    return renamed
  }

  readonly delete = async ({ movementId, movementCategoryId: id }: WorkoutMovement): Promise<void> => {
    const deleted = await this.change((movements, library) => movements.delete(library, movementId))
    if (!deleted.ok) return this.announce(errorNotice(deleted.failure))
    // Only an upload that has stopped can be discarded.
    void this.library.pauseUpload(movementId).then(this.library.reconcileUploads)
    this.changeCategory(id, (one) => ({ ...one, movementCount: Math.max(0, one.movementCount - 1) }))
    this.touch(id)
    const { movements, page, hasMore, selectedId } = this.state
    const left = movements?.filter((one) => one.movementId !== movementId) ?? null
    this.patch({ movements: left })
    // The movements on later pages have moved up. If this was the last page and is now empty, the first one is shown.
    if (selectedId === id && (hasMore || (page > 1 && left?.length === 0))) {
      await this.look(id, hasMore ? page : 1, { anew: true })
    }
  }

  /** Returns how many programs and assignments use the movement. */
  readonly countReferences = ({ movementId }: WorkoutMovement): Promise<Result<number>> =>
    this.change((movements, library) => movements.countReferences(library, movementId))

  readonly setPrimary = (movement: WorkoutMovement, attachmentId: string): Promise<void> =>
    this.changeAttachments((movements, library) =>
      movements.setPrimaryAttachment(library, movement.movementId, attachmentId),
    )

  readonly deleteAttachment = (movement: WorkoutMovement, attachmentId: string): Promise<void> =>
    this.changeAttachments(async (movements, library) => {
      const deleted = await movements.deleteAttachment(library, movement.movementId, attachmentId)
      const attachments = movement.attachments.filter(({ id }) => id !== attachmentId)
      return mapResult(deleted, (changed) => changed ?? { ...movement, attachments })
    })

  private async changeAttachments(
    work: (movements: MovementLibrary['movements'], categoryId: string) => Promise<Result<WorkoutMovement>>,
  ): Promise<void> {
    const changed = await this.change(work)
    if (changed.ok) this.replace(changed.value)
    else this.announce(errorNotice(changed.failure))
  }

  private async change<T>(
    work: (movements: MovementLibrary['movements'], categoryId: string) => Promise<Result<T>>,
  ): Promise<Result<T>> {
    const isLast = this.begin('change')
    this.patch({ isSaving: true })
    const done = await work(this.library.movements, this.library.categoryId)
    if (isLast()) this.patch({ isSaving: false })
    return done
  }

  private async look(movementCategoryId: string, page: number, { anew = false } = {}): Promise<void> {
    const wanted = this.begin('look')
    this.wantedPage = page
    if (movementCategoryId !== this.state.selectedId) {
      this.patch({ ...nothing, selectedId: movementCategoryId, movements: null })
    }
    const name = `${movementCategoryId}/${page}`
    if (anew) this.forget(movementCategoryId)
    let found = this.seen.get(name)
    if (!found) {
      this.patch({ isLoading: true, failure: null })
      const { categoryId, movements } = this.library
      const answer = await movements.list(categoryId, movementCategoryId, page)
      if (!wanted()) return
      if (!answer.ok) return this.patch({ isLoading: false, failure: answer.failure })
      found = answer.value
      this.seen.set(name, found)
    }
    const { items, next } = found
    this.patch({ movements: items, page, hasMore: next !== null, isLoading: false, failure: null })
  }

  private replace(movement: WorkoutMovement): void {
    this.touch(movement.movementCategoryId)
    const isSame = ({ movementId }: WorkoutMovement) => movementId === movement.movementId
    const movements = this.state.movements?.map((one) => (isSame(one) ? movement : one)) ?? null
    this.patch({ movements })
  }

  private changeCategory(id: string, change: (category: MovementCategory) => MovementCategory): void {
    const categories = this.state.categories?.map((one) => (one.id === id ? change(one) : one)) ?? null
    this.patch({ categories })
  }

  /** Called after a change in the category: its cached pages and the answer to a running request are outdated. */
  private touch(movementCategoryId: string): void {
    const { selectedId, isLoading } = this.state
    if (isLoading && selectedId === movementCategoryId) {
      void this.look(selectedId, this.wantedPage, { anew: true })
    } else this.forget(movementCategoryId)
  }

  private forget(movementCategoryId: string): void {
    for (const name of this.seen.keys()) if (name.startsWith(`${movementCategoryId}/`)) this.seen.delete(name)
  }
}

const nothing = { selectedId: null, movements: [], page: 1, hasMore: false }
