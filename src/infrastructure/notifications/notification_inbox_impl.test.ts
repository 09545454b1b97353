import { firstValueFrom } from 'rxjs'
import { expect, it } from 'vitest'
import { forAccount } from '@/core/context/account_context'
import { DefaultGuard } from '@/core/errors/default_guard'
import type { Page } from '@/core/json/page'
import type { InboxEntry } from '@/domain/notifications/notification_inbox'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { readInboxEntry } from './inbox_entry_dto'
import { NotificationInboxImpl } from './notification_inbox_impl'

const message = (eventId: string, more = {}) => ({ eventId, createdAt: `2026-03-${eventId}`, ...more })

function inboxWith(list: (cursor: string | null) => Promise<Page<InboxEntry>>) {
  let isSignedIn = true
  const inbox = new NotificationInboxImpl(
    openMemoryAppDatabase(),
    { list: (_, cursor) => list(cursor), markRead: async () => {} },
    { captureSession: () => () => isSignedIn },
    { closeEvent: async () => {} },
    new DefaultGuard({ capture: () => {} }),
  )
  const signOut = () => {
    isSignedIn = false
  }
  const mine = forAccount('sara', inbox)
  const stored = async () => (await firstValueFrom(mine.watch('system'))).map(({ id }) => id)
  return { inbox: mine, stored, signOut }
}

const pageOf = (ids: string[], next: string | null = null): Page<InboxEntry> => ({
  items: ids.map((id) => readInboxEntry('system')(message(id))),
  next,
})

it('deletes only notifications that the service no longer lists', async () => {
  // Sent at the same time as the last entry of the first page.
  const twin = message('twin', { createdAt: message('26').createdAt })
  const lastPage = {
    ...pageOf([]),
    items: [twin, message('24')].map((item) => readInboxEntry('system')(item)),
  }
  const { inbox, stored } = inboxWith(async (cursor) => {
    // This notification arrives while the first page is being fetched.
    if (cursor === null) await inbox.receive(message('31'))
    return cursor === null ? pageOf(['28', '26'], 'c') : lastPage
  })
  for (const id of ['29', '28', '27', '26', '25', '24', '23']) await inbox.receive(message(id))
  await inbox.receive(twin)
  const first = await inbox.fetch('system')
  expect(await stored()).toEqual(['31', '28', '26', 'twin', '25', '24', '23'])
  if (!first.ok) throw new Error('There is no first page')
  await inbox.fetch('system', first.value.next)
  expect(await stored()).toEqual(['31', '28', '26', 'twin', '24'])
})

it('keeps read notifications as read, and stores nothing for an account that has signed out', async () => {
  const { inbox, stored, signOut } = inboxWith(async () => pageOf(['28', '27']))
  await inbox.receive(message('28', { readAt: '2026-03-29' }))
  await inbox.fetch('system')
  expect(await firstValueFrom(inbox.watchUnread())).toBe(1)
  await inbox.markRead('27')
  await inbox.fetch('system')
  expect(await firstValueFrom(inbox.watchUnread())).toBe(0)
  await inbox.receive(message('26'))
  signOut()
  await inbox.fetch('system')
  expect(await stored()).toEqual(['28', '27', '26'])
})
