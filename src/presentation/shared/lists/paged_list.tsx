import { Box, CircularProgress } from '@mui/material'
import { type ReactNode, useEffect, useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import { AppRetryFeedback } from '../feedback/app_retry_feedback'
import { RetryButton } from '../feedback/retry_button'
import { PullToRefresh } from '../layout/pull_to_refresh'
import type { PagedCubit } from './paged_cubit'
import { goneStyle, useLingeringRows } from './use_lingering_rows'
import { Virtualizer } from './virtualizer'

interface PagedListProps<Item extends NonNullable<unknown>, Query> {
  list: Pick<PagedCubit<Item, Query>, 'state' | 'stream' | 'load' | 'loadMore' | 'retry'>
  keyOf: (item: Item) => string
  /** Renders an item; a `memo` component does so again only if the item changes. `place`: the number of rows above. */
  children: (item: Item, place: number) => ReactNode
  /** Shown while nothing is known yet. */
  skeleton: ReactNode
  /** Shown when the list has no items. */
  empty: ReactNode
  /** Scrolls with the rows, above them. */
  header?: ReactNode
  /** Tells which items stay mounted when they are out of sight, because something is happening in them. */
  isKept?: (item: Item) => boolean
  /** Keeps removed items in their places for a moment: see `useLingeringRows`. */
  doLinger?: boolean
  /** Between the rows, in pixels. */
  gap?: number
  /** How many items are side by side in a row. */
  columns?: number
}

/** In pixels. */
const margin = 16
const none: readonly never[] = []
const shownItem = { display: 'contents' }
const goneItem = { display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', ...goneStyle }
/** In pixels: how far from the end the next page is requested, so that it is there before the user needs it. */
const readAhead = 1200

/**
 * Shows the items of a `PagedCubit`, with everything that such a list needs: placeholders, a text for an empty list,
 * errors with a way to try again, pull-to-refresh, and further pages as the user scrolls down. Fills the page:
 * `<AppScaffold fixed>`.
 */
export function PagedList<Item extends NonNullable<unknown>, Query>({
  list,
  keyOf,
  children,
  skeleton,
  empty,
  header,
  isKept,
  doLinger = false,
  gap = 8,
  columns = 1,
}: PagedListProps<Item, Query>) {
  const translate = useTranslate()
  const { items: known, loading, failure, hasMore } = useCubitState(list)
  const mayLinger = doLinger && loading !== 'first'
  const lingering = useLingeringRows(mayLinger ? known : none, keyOf)
  const items = mayLinger ? lingering.rows : known
  const around = useRef<HTMLDivElement>(null)

  const look = () => {
    const { current: view } = around
    if (!view || !hasMore || loading || failure) return
    if (view.scrollHeight - view.scrollTop - view.clientHeight < readAhead) void list.loadMore()
  }
  const lookAgain = useRef(look)
  lookAgain.current = look
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page can leave room for another one
  useEffect(() => lookAgain.current(), [items.length, hasMore, loading])

  const ofItems = Array.from({ length: Math.ceil(items.length / columns) }, (_, row) =>
    items.slice(row * columns, (row + 1) * columns),
  )
  /** The header has a row of its own, which is the only one without items. */
  const rows = header ? [[], ...ofItems] : ofItems
  const kept = isKept && rows.flatMap((row, place) => (row.some(isKept) ? place : []))
  const content = () => {
    if (loading) return skeleton
    if (failure) return <AppRetryFeedback message={translate.explain(failure)} onRetry={list.retry} />
    return empty
  }
  return (
    <PullToRefresh onRefresh={list.load}>
      <Box ref={around} onScroll={look} sx={{ height: '100%', overflow: 'auto', overflowAnchor: 'none' }}>
        <Box sx={{ maxWidth: 632, minHeight: '100%', marginInline: 'auto', padding: `${margin}px` }}>
          {items.length === 0 ? (
            <>
              {header}
              {content()}
            </>
          ) : (
            <Virtualizer
              data={rows}
              scrollRef={around}
              startMargin={margin}
              bufferSize={700}
              keepMounted={kept}
            >
              {(row, place) => (
                <Box
                  key={row[0] ? keyOf(row[0]) : ''}
                  sx={{
                    display: 'grid',
                    gridTemplateColumns: `repeat(${row.length === 0 ? 1 : columns}, minmax(0, 1fr))`,
                    gap: `${gap}px`,
                    paddingBottom: `${gap}px`,
                  }}
                >
                  {row.length === 0
                    ? header
                    : row.map((item) => {
                        const hasGone = mayLinger && lingering.hasGone(item)
                        return (
                          <div key={keyOf(item)} inert={hasGone} style={hasGone ? goneItem : shownItem}>
                            {children(item, place)}
                          </div>
                        )
                      })}
                </Box>
              )}
            </Virtualizer>
          )}
          {items.length > 0 && (loading === 'more' || failure) && (
            <Box sx={{ display: 'grid', placeItems: 'center', minHeight: 64 }}>
              {failure ? <RetryButton onRetry={list.retry} /> : <CircularProgress size={24} />}
            </Box>
          )}
        </Box>
      </Box>
    </PullToRefresh>
  )
}
