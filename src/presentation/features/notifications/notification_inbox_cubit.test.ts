/*
 * Checks how the inbox cubit combines stored entries with answers from the service. `openInbox`
 * gives the cubit a subject in place of the database, and operations that stay pending until the
 * test answers them. A test can therefore change the stored entries, or start another request,
 * while one is still running. Since the answers carry no items, the ids that are shown come from
 * the stored entries alone, cut off at the place where the next page begins.
 */
import { BehaviorSubject } from 'rxjs'
import { expect, it } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { InboxEntry, InboxPage, InboxPlace } from '@/domain/notifications/notification_inbox'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { NotificationInboxCubit } from './notification_inbox_cubit'

/**
 * Use days with two digits: the cubit compares `sentAt` as text, and "2026-03-9" would sort after
 * "2026-03-12".
 */
const entry = (day: number, isRead = false): InboxEntry => ({
  id: `${day}`,
  kind: 'system',
  sentAt: `2026-03-${day}`,
  isRead,
  message: {},
})

function openInbox(...days: number[]) {
  const stored = new BehaviorSubject(days.map((day) => entry(day)))
  const fetch = new HeldOperation<InboxPlace | null, InboxPage>()
  const marks = new HeldOperation<string, void>()
  const cubit = new NotificationInboxCubit(
    { watch: () => stored, fetch: (_, after = null) => fetch.call(after), markRead: marks.call },
    'system',
  )
  return { cubit, stored, fetch, marks, shown: () => cubit.state.items.map(({ id }) => id).join(' ') }
}

/**
 * These answers need no items: the cubit reads them from the database, where the repository has stored them by then.
 */
const upTo = (day: number) => success({ items: [], next: { cursor: `c${day}`, sentAt: `2026-03-${day}` } })
const end = success({ items: [], next: null })

it('shows all stored entries at first, and after an answer only those without a gap', async () => {
  const { cubit, stored, fetch, shown } = openInbox(20, 19, 12)
  void cubit.load()
  expect([shown(), cubit.state.loading]).toEqual(['20 19 12', 'refresh'])
  // The database is filled before the answer, as the cubit reads the stored entries again once the
  // answer is there. The cut at day 27 then hides 20, 19 and 12, because entries between 27 and 20
  // may be missing.
  stored.next([28, 27, 20, 19, 12].map((day) => entry(day)))
  await fetch.answer(upTo(27))
  expect([shown(), cubit.state.hasMore]).toEqual(['28 27', true])

  // A notification that has just arrived is also shown.
  stored.next([29, 28, 27, 20, 19, 12].map((day) => entry(day)))
  expect(shown()).toBe('29 28 27')
  void cubit.loadMore()
  // Ignored, because the first call has already set `loading` to "more". That is why only two
  // requests with "c27" are counted below: this page and its retry.
  void cubit.loadMore()
  await fetch.answer(failed(new NetworkFailure()))
  expect([shown(), cubit.state.failure?.messageKey]).toEqual(['29 28 27', new NetworkFailure().messageKey])
  void cubit.retry()
  await fetch.answer(end)
  expect([shown(), cubit.state.hasMore]).toEqual(['29 28 27 20 19 12', false])
  expect(fetch.calls.map((place) => place?.cursor)).toEqual([undefined, 'c27', 'c27'])
})

it('keeps the pages that the user has loaded, unless that would leave a gap', async () => {
  const { cubit, stored, fetch, shown } = openInbox(20, 19, 18, 12)
  void cubit.load()
  await fetch.answer(upTo(19))
  void cubit.loadMore()
  await fetch.answer(upTo(18))
  // The refresh ends at 19, which is not newer than 20, the newest entry at the last refresh. The
  // pages therefore join up, and the list still ends at 18.
  void cubit.load()
  await fetch.answer(upTo(19))
  expect([shown(), cubit.state.hasMore]).toEqual(['20 19 18', true])

  // Now the refresh ends at 27, which is newer than 20. The older pages are cut off, since entries
  // between them may be missing.
  stored.next([28, 27, 20, 19, 18, 12].map((day) => entry(day)))
  void cubit.load()
  await fetch.answer(upTo(27))
  expect(shown()).toBe('28 27')
})

it('ignores the late answer to an earlier request', async () => {
  const { cubit, fetch, shown } = openInbox(20, 19)
  void cubit.load()
  void cubit.load()
  // Answers the first `load`, which the second has replaced. If it counted, the list would shrink
  // to "20" and loading would end.
  await fetch.answer(upTo(20))
  expect([shown(), cubit.state.loading]).toEqual(['20 19', 'refresh'])
  await fetch.answer(end)
  expect([shown(), cubit.state.loading]).toEqual(['20 19', null])
})

it('marks an entry as read only once, and tells the user if that fails', async () => {
  const { cubit, marks } = openInbox()
  const notices: unknown[] = []
  cubit.effects.subscribe((notice) => notices.push(notice))
  // The first call sends the request, the second finds it still running, and the third is given an
  // entry that is already read.
  for (const isRead of [false, false, true]) void cubit.read(entry(20, isRead))
  expect(marks.calls).toEqual(['20'])
  await marks.answer(failed(new NetworkFailure()))
  expect(notices).toMatchObject([{ type: 'error' }])
  // The failed request has released the id, so the same entry can be marked again.
  void cubit.read(entry(20))
  expect(marks.calls).toEqual(['20', '20'])
})
