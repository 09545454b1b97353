import type { Failure } from '@/core/errors/failure'
import { isAnswer, type Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import { wait } from '@/platform/promises/wait'
import { Cubit } from '@/platform/state_holders/cubit'

export interface PagedState<Item, Query = null> {
  readonly query: Query
  readonly items: readonly Item[]
  /** `first`: the first items are loading. `refresh`: they are being replaced. `more`: the next page is loading. */
  readonly loading: 'first' | 'refresh' | 'more' | null
  /** Why the last request failed. `retry` tries again, with the present query. */
  readonly failure: Failure | null
  readonly hasMore: boolean
}

interface PagedList<Item, Query, Cursor> {
  query: Query
  fetch: (query: Query, cursor: Cursor | null) => Promise<Result<Page<Item, Cursor>>>
  keyOf: (item: Item) => string
  /** The order of all items. By default, they keep the order in which the service returns them. */
  compare?: (one: Item, other: Item) => number
  /** Each refresh can change the order. So a refresh of a long list drops the items that it does not read again. */
  isShuffled?: boolean
}

/** The progress of a request that reads one page after the other. */
interface Reading<Item, Cursor> {
  readonly kind: 'refresh' | 'more'
  /** The keys of the items after which the new ones are added; empty for a refresh. */
  readonly shown: ReadonlySet<string>
  readonly found: readonly Item[]
  readonly cursor: Cursor | null
}

/** The most pages that one request reads, in case the list never seems to end. */
const mostPages = 20
/** In items. A refresh of a longer list reads only its beginning, and keeps the rest if it can. */
const longestRefresh = 100

/**
 * A list that is loaded page by page. The newest request wins, so late answers to an earlier query change nothing; an
 * item that comes again replaces the earlier one. A new query empties the list, a refresh does not. Stored items are
 * replaced when the service's own answer (`later`) comes, unless something else has been requested meanwhile.
 */
export class PagedCubit<Item, Query = null, Cursor = string, Effect = never> extends Cubit<
  PagedState<Item, Query>,
  Effect
> {
  private next: Cursor | null = null
  private failed: 'refresh' | 'more' = 'refresh'
  /** The keys of removed items. Later answers may still contain them. */
  private readonly gone = new Set<string>()
  /** Resolves when the service's own answer has replaced the stored pages, or when it is clear that none comes. */
  private late: Promise<unknown> | null = null

  constructor(private readonly list: PagedList<Item, Query, Cursor>) {
    super({ query: list.query, items: [], loading: 'first', failure: null, hasMore: false })
  }

  /** Loads the list from its beginning. The present items stay until the answer comes. */
  readonly load = (): Promise<void> => this.fetch('refresh')

  /** Loads the next page. Does nothing if there is none, or while another request is running. */
  readonly loadMore = async (): Promise<void> => {
    const mayAsk = () => this.next !== null && this.state.loading === null
    const { late } = this
    if (late && mayAsk()) {
      // The service's own answer may end at another place than the stored page. So this waits for it.
      this.patch({ loading: 'more' })
      await late
      // Something else has been requested meanwhile, or the service has refused the request.
      if (this.late !== late || this.state.failure) return
      this.patch({ loading: null })
    }
    if (mayAsk()) await this.fetch('more')
  }

  readonly retry = (): Promise<void> => this.fetch(this.failed)

  /**
   * Loads the list for another query. `after`: milliseconds to wait for a newer query, while the user types.
   * `keepsOld`: if the request fails, the list goes back to the previous query and its items.
   */
  readonly ask = async (query: Query, { after = 0, keepsOld = false } = {}): Promise<void> => {
    const wanted = this.begin('page')
    const before = { state: this.state, next: this.next }
    this.next = null
    this.late = null
    this.gone.clear()
    this.emit({ query, items: [], loading: 'first', failure: null, hasMore: false })
    if (after > 0) await wait(after)
    if (wanted()) await this.fetch('refresh')
    const { failure } = this.state
    if (!keepsOld || failure === null || this.state.query !== query) return
    this.next = before.next
    this.emit({ ...before.state, loading: null, failure })
  }

  /** Updates an item after something was done to it; `null` removes it from the list. */
  change(key: string, update: (item: Item) => Item | null): void {
    const { keyOf } = this.list
    const items = this.state.items.flatMap((item) => {
      if (keyOf(item) !== key) return [item]
      const changed = update(item)
      if (changed === null) this.gone.add(key)
      return changed ?? []
    })
    this.patch({ items })
  }

  private async fetch(kind: 'refresh' | 'more'): Promise<void> {
    const { query, items } = this.state
    this.late = null
    this.patch({ loading: kind === 'refresh' && items.length === 0 ? 'first' : kind, failure: null })
    const cursor = kind === 'more' ? this.next : null
    const shown = new Set(kind === 'more' ? items.map(this.list.keyOf) : [])
    await this.read({ kind, shown, found: [], cursor }, this.list.fetch(query, cursor))
  }

  /** Waits for the page `first`, and then reads further ones until there is enough to show. */
  private async read(
    begun: Reading<Item, Cursor>,
    first: Promise<Result<Page<Item, Cursor>>>,
  ): Promise<void> {
    const { kind, shown } = begun
    const wanted = this.begin('page')
    const shownLength = this.state.items.length
    // A refresh reads as many items as were shown, up to a limit, so that the user finds their place in the list again.
    const wantedLength = kind === 'more' ? 0 : Math.min(shownLength, longestRefresh)
    let { found, cursor } = begun
    let late: Promise<void> | null = null
    let reading = first
    for (let page = 1; ; page++) {
      const answer = await reading
      if (!wanted()) return
      if (!answer.ok) {
        this.failed = kind
        this.patch({ loading: null, failure: answer.failure })
        return
      }
      const { value, later } = answer
      if (later && !late) {
        late = this.replace(wanted, later, { kind, shown, found, cursor })
        this.late = Promise.all([this.late, late])
      }
      found = [...found, ...value.items]
      // A page that names itself as the next one would be requested again and again.
      cursor = value.next === cursor ? null : value.next
      // A page that is empty, because a filter has removed all of its items, is not the end of the list.
      const isEnough = found.length > 0 && found.length >= wantedLength
      if (isEnough || cursor === null || page === mostPages) break
      reading = this.list.fetch(this.state.query, cursor)
    }
    if (found.length === 0 && late) {
      // If nothing was stored, the list may still have items: only the service knows.
      await late
      if (!wanted()) return
    }
    const hasRest = kind === 'refresh' && shownLength > longestRefresh && cursor !== null
    const rest = hasRest && !this.list.isShuffled ? this.behind(found) : []
    if (rest.length === 0) this.next = cursor
    const before = this.state.items.filter((item) => shown.has(this.list.keyOf(item)))
    this.patch({
      items: this.merge(kind === 'more' ? before : [...found, ...rest], found),
      loading: null,
      hasMore: this.next !== null,
    })
  }

  /** Replaces a stored page by the service's own answer, if one comes, and reads on from there. */
  private async replace(
    wanted: () => boolean,
    later: Promise<Result<Page<Item, Cursor>>>,
    begun: Reading<Item, Cursor>,
  ): Promise<void> {
    const answer = await later
    if (wanted() && isAnswer(answer)) await this.read(begun, later)
  }

  /** Returns the items that the list shows after the last of the found ones. */
  private behind(found: readonly Item[]): readonly Item[] {
    const { keyOf } = this.list
    const last = found.at(-1)
    const place = last ? this.state.items.findIndex((item) => keyOf(item) === keyOf(last)) : -1
    return place < 0 ? [] : this.state.items.slice(place + 1)
  }

  private merge(shown: readonly Item[], found: readonly Item[]): readonly Item[] {
    const byKey = new Map(shown.map((item) => [this.list.keyOf(item), item]))
    for (const item of found) byKey.set(this.list.keyOf(item), item)
    for (const key of this.gone) byKey.delete(key)
    const merged = [...byKey.values()]
    return this.list.compare ? merged.sort(this.list.compare) : merged
  }
}
