import type { Failure } from '@/core/errors/failure'
import { isAnswer, type Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import { wait } from '@/platform/promises/wait'
import { Cubit } from '@/platform/state_holders/cubit'

export interface PagedState<Item, Query = null> {
  readonly query: Query
  readonly items: readonly Item[]
  /** Which request is under way: for a list that shows nothing yet, to replace what it shows, or to go on. */
  readonly loading: 'first' | 'refresh' | 'more' | null
  /** Why the last request brought nothing. `retry` repeats that one. */
  readonly failure: Failure | null
  readonly hasMore: boolean
}

interface PagedList<Item, Query, Cursor> {
  query: Query
  fetch: (query: Query, cursor: Cursor | null) => Promise<Result<Page<Item, Cursor>>>
  keyOf: (item: Item) => string
  /** The order of all items; without it they stand as the service gave them. */
  compare?: (one: Item, other: Item) => number
  /** A refresh can bring another order, so nothing that stood behind what it has read is kept there. */
  isShuffled?: boolean
}

/** What a reading has done so far. */
interface Reading<Item, Cursor> {
  readonly kind: 'refresh' | 'more'
  /** The keys of the items behind which it goes on. */
  readonly shown: ReadonlySet<string>
  readonly found: readonly Item[]
  readonly cursor: Cursor | null
}

/** Pages that follow each other at once: enough for any filter, and an end for a service that errs. */
const mostPages = 20
/** Of a longer list, a refresh brings only the beginning, and the rest stays as it is. */
const longestRefresh = 100

/**
 * A list that comes in pages. The newest request wins, so late answers to an earlier question change nothing; an
 * item that comes again replaces the earlier one. Another question empties the list, a refresh does not. What was stored
 * gives its place to the service's own answer (`later`), unless something else was asked for meanwhile.
 */
export class PagedCubit<Item, Query = null, Cursor = string, Effect = never> extends Cubit<
  PagedState<Item, Query>,
  Effect
> {
  private next: Cursor | null = null
  private failed: 'refresh' | 'more' = 'refresh'
  /** Taken out for good: an answer that is on its way may still bring it. */
  private readonly gone = new Set<string>()
  /** Ends when the service's own answer stands in the place of a stored one, as far as that is read. */
  private late: Promise<unknown> | null = null

  constructor(private readonly list: PagedList<Item, Query, Cursor>) {
    super({ query: list.query, items: [], loading: 'first', failure: null, hasMore: false })
  }

  /** Reads the list from its beginning; what it shows stays until the answer is there. */
  readonly load = (): Promise<void> => this.fetch('refresh')

  /** Ends at once when nothing more can be asked for. */
  readonly loadMore = async (): Promise<void> => {
    const mayAsk = () => this.next !== null && this.state.loading === null
    const { late } = this
    if (late && mayAsk()) {
      // Behind a stored page the list may go on from another place.
      this.patch({ loading: 'more' })
      await late
      // Something else was asked for, or the answer was a refusal.
      if (this.late !== late || this.state.failure) return
      this.patch({ loading: null })
    }
    if (mayAsk()) await this.fetch('more')
  }

  readonly retry = (): Promise<void> => this.fetch(this.failed)

  /**
   * Another question. With `after`, in milliseconds, it is asked when no newer one has come by then: for typing.
   * `keepsOld`: without an answer the list goes back to what it showed before.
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

  /** Changes what the list shows after something was done to an item; `null` takes it out. */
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

  /** Reads on from the page at the cursor until there is enough to show. */
  private async read(
    begun: Reading<Item, Cursor>,
    first: Promise<Result<Page<Item, Cursor>>>,
  ): Promise<void> {
    const { kind, shown } = begun
    const wanted = this.begin('page')
    const shownLength = this.state.items.length
    // Who comes back to a list finds the place that they had reached in it.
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
      // A page that names itself as the next one would be asked for without end.
      cursor = value.next === cursor ? null : value.next
      // A page of which a filter has left nothing is not the end.
      const isEnough = found.length > 0 && found.length >= wantedLength
      if (isEnough || cursor === null || page === mostPages) break
      reading = this.list.fetch(this.state.query, cursor)
    }
    if (found.length === 0 && late) {
      // That nothing was stored does not mean that there is nothing.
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

  /** Reads on from the answer itself, which follows a stored page. Without one, that stays. */
  private async replace(
    wanted: () => boolean,
    later: Promise<Result<Page<Item, Cursor>>>,
    begun: Reading<Item, Cursor>,
  ): Promise<void> {
    const answer = await later
    if (wanted() && isAnswer(answer)) await this.read(begun, later)
  }

  /** What the list shows after the last of these. */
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
