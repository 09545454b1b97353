import type { Result } from '@/core/errors/result'
import type { SearchRepository } from '@/domain/explore/search_repository'
import type { SearchUser, SearchUsersQuery } from '@/domain/explore/search_user'
import { type WorkspaceCategory, withDescendants } from '@/domain/workspace/workspace_category'
import { Cubit } from '@/platform/state_holders/cubit'
import { equalValues } from '@/platform/state_holders/equal_values'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import type { PlaceChoiceCubit } from '@/presentation/shared/places/place_choice_cubit'
import { type ExploreChoices, type ExploreScope, noChoices, queryOf } from './explore_choices'

export interface ExploreState {
  readonly choices: ExploreChoices
  /** The sport of the selected workspace; null for none. */
  readonly openCategoryId: string | null
  /** How many people match, according to the service; null until it has answered. */
  readonly total: number | null
  readonly layout: 'grid' | 'list'
  /** All sports to choose from; empty until they are loaded. */
  readonly disciplines: readonly WorkspaceCategory[]
}

interface Cursor {
  after: string
  /** Keeps a random order the same from page to page. */
  seed: number | null
}

export interface ExploreServices {
  search: Pick<SearchRepository, 'searchUsers'>
  getDirectory: () => Promise<Result<WorkspaceCategory[]>>
  createPlaceChoice: () => PlaceChoiceCubit
}

/** Searches for people: holds the filters, and the people who were found. */
export class ExploreCubit extends Cubit<ExploreState> {
  readonly people: PagedCubit<SearchUser, SearchUsersQuery, Cursor>
  readonly createPlaceChoice: () => PlaceChoiceCubit
  private hasBegun = false

  constructor(
    private readonly accountId: string,
    private readonly services: ExploreServices,
  ) {
    super({ choices: noChoices, openCategoryId: null, total: null, layout: 'grid', disciplines: [] })
    this.createPlaceChoice = services.createPlaceChoice
    this.people = new PagedCubit<SearchUser, SearchUsersQuery, Cursor>({
      query: queryOf(noChoices, null),
      keyOf: ({ userId }) => userId,
      isShuffled: true,
      fetch: (query, cursor) => this.fetch(query, cursor),
    })
    this.own(() => this.people.close())
  }

  /**
   * Called with the sport of the selected workspace, and again when it changes. The user's filters stay, except for the
   * choice of all sports.
   */
  readonly openCategory = async (openCategoryId: string | null): Promise<void> => {
    if (this.hasBegun && openCategoryId === this.state.openCategoryId) return
    const isFirst = !this.hasBegun
    this.hasBegun = true
    const { choices } = this.state
    const scope = choices.scope && this.isKnown(choices.scope) ? choices.scope : null
    this.patch({ openCategoryId, choices: { ...choices, scope } })
    await Promise.all([this.ask(), isFirst && this.loadDisciplines()])
  }

  readonly choose = async (choices: ExploreChoices): Promise<void> => {
    this.patch({ choices })
    await this.ask()
  }

  readonly clear = (): Promise<void> => this.choose(noChoices)

  readonly arrange = (layout: ExploreState['layout']): void => this.patch({ layout })

  /** Loads the sports to choose from. Called again whenever the filters open, in case that failed before. */
  readonly loadDisciplines = async (): Promise<void> => {
    if (this.state.disciplines.length > 0) return
    const directory = await this.services.getDirectory()
    if (!directory.ok) return
    this.patch({ disciplines: withDescendants(directory.value).filter(({ groupId }) => groupId !== null) })
  }

  private async ask(): Promise<void> {
    const query = queryOf(this.state.choices, this.state.openCategoryId)
    const { state } = this.people
    const isAnswered = state.items.length > 0 && state.loading === null && state.failure === null
    if (isAnswered && equalValues(query, state.query)) return
    this.patch({ total: null })
    await this.people.ask(query)
  }

  private async fetch(query: SearchUsersQuery, cursor: Cursor | null) {
    const wanted = this.begin('page')
    const found = await this.services.search.searchUsers({
      ...query,
      nextSearchAfter: cursor?.after,
      randomSeed: cursor?.seed,
    })
    if (!found.ok) return found
    const { users, total, nextSearchAfter, randomSeed } = found.value
    if (wanted()) this.patch({ total })
    const next = nextSearchAfter === null ? null : { after: nextSearchAfter, seed: randomSeed }
    return {
      ok: true as const,
      value: { items: users.filter(({ userId }) => userId !== this.accountId), next },
    }
  }

  private isKnown({ groupId, categoryId }: ExploreScope): boolean {
    // "All sports" is dropped when another sport is opened, because the user chose it in place of the earlier sport.
    if (groupId === null && categoryId === null) return false
    return this.state.disciplines.some(
      (discipline) =>
        (categoryId === null || discipline.id === categoryId) &&
        (groupId === null || discipline.groupId === groupId),
    )
  }
}
