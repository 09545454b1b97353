import { expect, it } from 'vitest'
import { cdp, page, userEvent } from 'vitest/browser'
import { AppNavigator } from '@/platform/navigation/navigator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { SampleChat } from '../test/sample_chat'
import { longConversation, sampleMessage } from '../test/sample_conversation'
import { MessageList } from './message_list'

// `all[183]` is the first message of its day. The rows that are rendered around `all[200]` end about there, so the
// heading of this day comes and goes.
const all = longConversation(500, new Date().setHours(183 / 3, 0, 0, 0) - 72 * 3_600_000)

async function open(chat: SampleChat, navigator = new AppNavigator()) {
  showView(
    <ServicesContext value={sampleServices}>
      <div style={{ height: 800, display: 'flex', flexDirection: 'column' }}>
        <MessageList chat={chat} />
      </div>
    </ServicesContext>,
    'en',
    navigator,
  )
  await expect.poll(() => document.querySelector('[role="log"]')).not.toBeNull()
  const view = document.querySelector('[role="log"]') as HTMLElement
  await settle()
  return view
}

const settle = async () => {
  for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame)
}
const placeOf = (localId: number) =>
  document.querySelector(`[data-message="${localId}"]`)?.getBoundingClientRect().top

it.each([
  ['near the newest end', 300, 0],
  ['at the oldest message', 100_000, 0],
  ['at the oldest message, with few messages a day', 100_000, 6 * 3_600_000],
])('%s, holds messages in place when others come, grow or go', async (_, offset, pause) => {
  const messages = all.map((message, index) => ({ ...message, sentAt: message.sentAt - index * pause }))
  const chat = new SampleChat({ messages: messages.slice(0, 30), olderHistory: 'more' })
  const view = await open(chat)
  view.scrollTop = -offset
  await settle()
  const seen = [...view.querySelectorAll<HTMLElement>('[data-message]')].find(
    (row) => row.getBoundingClientRect().top > 100,
  )
  const localId = Number(seen?.dataset.message)
  const place = placeOf(localId)
  const holdsStill = async (change: () => void) => {
    change()
    await settle()
    expect(placeOf(localId)).toBeCloseTo(place ?? Number.NaN, 0)
  }
  expect(chat.asked).toContainEqual(['loadOlder'])
  await holdsStill(() => chat.show({ messages: messages.slice(0, 60) }))
  await holdsStill(() => chat.show({ messages: messages.slice(0, 90) }))
  await holdsStill(() => {
    for (const row of view.querySelectorAll<HTMLElement>('[data-message]'))
      if (row.getBoundingClientRect().bottom < 0) row.style.paddingTop = '90px'
  })
  if (offset > 200) {
    await holdsStill(() => chat.show({ messages: [sampleMessage(501, 'new'), ...chat.state.messages] }))
    const above = chat.state.messages.findIndex((message) => message.localId === localId) + 3
    await holdsStill(() => chat.show({ messages: chat.state.messages.toSpliced(above, 1) }))
  }
})

it.each([0, 300])('scrolled up by %i px, keeps the last message above the keyboard', async (offset) => {
  const chat = new SampleChat({ messages: all.slice(0, 60) })
  const view = await open(chat)
  const bottomOf = (row?: Element) => Math.round(row?.getBoundingClientRect().bottom ?? Number.NaN)
  const edge = () => bottomOf(view)
  const inSight = () => [...view.querySelectorAll('[data-message]')].filter((row) => bottomOf(row) <= edge())
  view.scrollTop = -offset
  await settle()
  const last = inSight().at(-1)
  const distance = edge() - bottomOf(last)
  const page = view.closest<HTMLElement>('[style*="800px"]')
  if (page) page.style.height = '450px'
  await settle()
  expect(edge() - bottomOf(last)).toBe(distance)

  // The message that is being answered has priority.
  const [first] = inSight()
  const answered = chat.state.messages.find(
    ({ localId }) => `${localId}` === first?.getAttribute('data-message'),
  )
  chat.show({ replyingToMessage: answered })
  if (page) page.style.height = '300px'
  await settle()
  expect(first?.getBoundingClientRect().top).toBeGreaterThanOrEqual(view.getBoundingClientRect().top)
})

it('moves the visible messages only upwards when new ones arrive shortly after one another', async () => {
  const chat = new SampleChat({ messages: all.slice(0, 30) })
  await open(chat)
  const localId = all[0]?.localId ?? 0
  const places = [placeOf(localId) ?? Number.NaN]
  for (const n of [501, 502, 503]) {
    chat.show({ messages: [sampleMessage(n, 'new'), ...chat.state.messages] })
    for (let frame = 0; frame < 5; frame++) {
      await new Promise(requestAnimationFrame)
      places.push(placeOf(localId) ?? Number.NaN)
    }
  }
  expect(places.map(Math.round)).toEqual(places.map(Math.round).sort((a, b) => b - a))
})

it('does not keep the rows of all messages that arrive while a chat stays open', async () => {
  const chat = new SampleChat({ messages: all.slice(0, 30) })
  const view = await open(chat)
  for (let first = 501; first < 900; first += 10) {
    const others = Array.from({ length: 10 }, (_, place) => sampleMessage(first + 9 - place, 'new'))
    chat.show({ messages: [...others, ...chat.state.messages] })
    await new Promise(requestAnimationFrame)
  }
  await expect.poll(() => view.querySelectorAll('[data-message]').length).toBeLessThan(150)
})

it('renders a bubble again only when its own message changes', async () => {
  const rendered: number[] = []
  // A bubble reads `repliedMessage` only when it renders. React's development build would read it too, if enumerable.
  const watch = (message: PrivateMessageViewModel) =>
    Object.defineProperty({ ...message }, 'repliedMessage', {
      enumerable: false,
      get: () => {
        rendered.push(message.localId)
        return null
      },
    })
  const chat = new SampleChat({ messages: all.slice(0, 30).map(watch) })
  await open(chat)
  const [newest, second, ...others] = chat.state.messages
  if (!newest || !second) throw new Error('No messages')
  expect(rendered).toContain(newest.localId)
  rendered.length = 0
  const edited = watch({ ...sampleMessage(second.localId, 'edited'), sentAt: second.sentAt })
  chat.show({ messages: [newest, edited, ...others], unreadCount: 3 })
  await settle()
  const written = watch(sampleMessage(501))
  chat.show({ messages: [written, ...chat.state.messages] })
  await settle()
  expect(new Set(rendered)).toEqual(new Set([edited.localId, written.localId]))
})

it('shows an extremely long text in parts', async () => {
  const text = 'word '.repeat(200_000)
  const chat = new SampleChat({ messages: [sampleMessage(2, 'short'), sampleMessage(1, text)] })
  const view = await open(chat)
  expect(view.textContent?.length).toBeLessThan(6_000)
  await page.getByText('Show more').click()
  await expect.poll(() => view.textContent?.length).toBeGreaterThan(10_000)
})

it('keeps the URL of a link in a Persian line unchanged', async () => {
  const link = 'https://example.com/blog/2025-01-15-squat'
  await open(new SampleChat({ messages: [sampleMessage(1, `3 مقاله: ${link}\n0912 345 6789`)] }))
  expect(document.querySelector('.text a')).toMatchObject({ href: link, textContent: link })
})

it('lets users choose a message, open its menu and reply with the keyboard alone', async () => {
  const chat = new SampleChat({ messages: all.slice(0, 30) })
  const view = await open(chat)
  view.focus()
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  expect(document.activeElement).toBe(document.querySelector(`[data-message="${all[1]?.localId}"]`))
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByRole('menuitem').first()).toBeVisible()
  await userEvent.keyboard('{ArrowDown}{Enter}')
  await expect.poll(() => chat.asked).toContainEqual(['reply', chat.state.messages[1] ?? sampleMessage(0)])
})

it('opens the menu of a message on a single press by a screen reader, which cannot hold a finger down', async () => {
  await open(new SampleChat({ messages: all.slice(0, 30) }))
  const press = new MouseEvent('click', { bubbles: true, detail: 1 })
  document.querySelector(`[data-message="${all[1]?.localId}"]`)?.dispatchEvent(press)
  await expect.element(page.getByRole('menuitem').first()).toBeVisible()
})

it('does not scroll while a quick, slanting swipe replies to a message', async () => {
  const chat = new SampleChat({ messages: all.slice(0, 60) })
  const view = await open(chat)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    cdp().send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: 300, y: 300 })
  for (let way = 1; way < 5; way++) {
    await touch('touchMove', { x: 300 - way * 45, y: 300 + way * 30 })
    await settle()
  }
  await touch('touchEnd')
  await expect.poll(() => chat.asked.map(([what]) => what)).toContain('reply')
  expect(view.scrollTop).toBeGreaterThan(-60)
})

it('scrolls to a quoted message, to the first unread one, and back to the newest', async () => {
  const chat = new SampleChat({ messages: all.slice(0, 300), unreadCount: 1 })
  const view = await open(chat)
  const isInSight = (localId: number) => {
    const place = placeOf(localId) ?? Number.NaN
    const { top, bottom } = view.getBoundingClientRect()
    return place >= top && place < bottom
  }
  const quoted = all[200]?.localId ?? 0
  chat.tell({ name: 'showMessage', localId: quoted, as: 'quoted' })
  await expect.poll(() => isInSight(quoted)).toBe(true)
  expect(document.querySelector('[data-highlighted="true"]')?.getAttribute('data-message')).toBe(
    String(quoted),
  )
  chat.tell({ name: 'scrollToLatest' })
  await expect.poll(() => [view.scrollTop, isInSight(500)]).toEqual([0, true])
  await page.getByRole('button', { name: '1 unread message' }).click()
  expect(chat.asked).toContainEqual(['showFirstUnread'])
  chat.tell({ name: 'showMessage', localId: quoted, as: 'firstUnread' })
  await expect.poll(() => (placeOf(quoted) ?? 0) - view.getBoundingClientRect().top).toBeCloseTo(44, 0)
})

it('shows a quoted message that is found late only to a user who is still in the chat', async () => {
  const chat = new SampleChat({ messages: all.slice(0, 30) })
  const navigator = new AppNavigator()
  await open(chat, navigator)
  const opened = () => navigator.openRoutes.map(({ kind }) => kind)
  const elsewhere = navigator.open(() => <h1>Another page</h1>)
  chat.tell({ name: 'showReplyTarget', messageId: 'quoted' })
  expect(opened()).toEqual(['page'])
  navigator.close(elsewhere)
  chat.tell({ name: 'showReplyTarget', messageId: 'quoted' })
  expect(opened()).toEqual(['sheet'])
})

it('skips no message if wrong times make the same days appear again and again', async () => {
  const messages = all.slice(0, 200).map((message, index) => ({
    ...message,
    sentAt: message.sentAt - (index % 7 === 0 ? 72 * 3_600_000 : 0),
  }))
  const view = await open(new SampleChat({ messages }))
  const seen = new Set<string | undefined>()
  for (let place = 0; place < view.scrollHeight; place += 500) {
    view.scrollTop = -place
    await settle()
    const { top, bottom } = view.getBoundingClientRect()
    for (const row of view.querySelectorAll<HTMLElement>('[data-message]')) {
      const { top: start, bottom: end } = row.getBoundingClientRect()
      if (end > top && start < bottom) seen.add(row.dataset.message)
    }
  }
  expect(seen.size).toBe(200)
})

it('opens at the place where the user has left the chat', async () => {
  const first = new SampleChat({ messages: all.slice(0, 400) })
  const view = await open(first)
  first.tell({ name: 'showMessage', localId: all[300]?.localId ?? 0, as: 'quoted' })
  await expect.poll(() => first.place).not.toBeNull()
  await Promise.all(document.getAnimations().map(({ finished }) => finished))
  const { place } = first
  const before = placeOf(place?.localId ?? 0)
  view.remove()
  await open(new SampleChat({ messages: [sampleMessage(501, 'new'), ...all.slice(0, 400)], openedAt: place }))
  expect(placeOf(place?.localId ?? 0)).toBeCloseTo(before ?? Number.NaN, 0)
})

it('reports messages as seen if the user scrolls past them quickly, but not if a jump skips them', async () => {
  const seen = new Set<number>()
  class ReadChat extends SampleChat {
    override readonly observeVisible: SampleChat['observeVisible'] = (runs) => {
      for (const run of runs) {
        const ids = run.map(({ localId }) => localId)
        // A run must have no gaps, because one receipt can cover everything between two of its messages.
        expect(ids).toEqual(ids.map((_, index) => (ids[0] ?? 0) - index))
        for (const id of ids) seen.add(id)
      }
    }
  }
  const chat = new ReadChat({ messages: all, unreadCount: 99 })
  const view = await open(chat)
  await expect.poll(() => seen.size).toBeGreaterThan(0)
  for (let place = 0; place <= 6_000; place += 400) {
    view.scrollTop = -place
    await new Promise(requestAnimationFrame)
  }
  view.scrollTop = -20_000
  await expect.poll(() => Math.min(...seen)).toBeLessThan(250)
  const missed = all.map(({ localId }) => localId).filter((id) => id > Math.min(...seen) && !seen.has(id))
  // The messages that were not seen stand together, further back than all that were scrolled past.
  expect(missed).toEqual(missed.map((_, index) => (missed[0] ?? 0) - index))
  expect(missed[0]).toBeLessThan(450)
})
