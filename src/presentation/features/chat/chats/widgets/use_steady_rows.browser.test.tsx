import { useRef, useState } from 'react'
import type { VirtualizerHandle } from 'virtua'
import { expect, it } from 'vitest'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { Virtualizer } from '@/presentation/shared/lists/virtualizer'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import type { ChatViewModel } from '../models/chat_view_model'
import { useSteadyRows } from './use_steady_rows'

const opened: string[] = []
let arrange = (_: string): void => {}

const chatsOf = (peerIds: string): ChatViewModel[] =>
  [...peerIds].map((peerId, row) => ({ ...emptyChat('account', peerId), row, preview: null }))

function List() {
  const [chats, setChats] = useState(() => chatsOf('abc'))
  arrange = (peerIds) => setChats(chatsOf(peerIds))
  const list = useRef<VirtualizerHandle>(null)
  const { rows, meant, touches } = useSteadyRows(chats, list, false)
  return (
    <div {...touches} style={{ height: 400, overflow: 'auto' }}>
      <Virtualizer ref={list} data={rows}>
        {({ peerId }) => (
          <button
            key={peerId}
            type="button"
            style={{ display: 'block', height: 72 }}
            onClick={() => opened.push(...[meant(peerId)].filter((chat) => chat !== null))}
          >
            {peerId}
          </button>
        )}
      </Virtualizer>
    </div>
  )
}

const buttons = () =>
  [...document.querySelectorAll('button')].sort(
    (a, b) => a.getBoundingClientRect().top - b.getBoundingClientRect().top,
  )
const order = () =>
  buttons()
    .map(({ textContent }) => textContent)
    .join('')

/** `at`: when the finger touched the screen. The page may get the event later. */
function touch(type: 'pointerdown' | 'pointerup', row: number, at = performance.now()) {
  const button = buttons()[row]
  const { top = 0 } = button?.getBoundingClientRect() ?? {}
  const event = new PointerEvent(type, { bubbles: true, clientY: top + 20 })
  button?.dispatchEvent(Object.defineProperty(event, 'timeStamp', { value: at }))
  if (type === 'pointerup') button?.click()
}

async function open() {
  opened.length = 0
  showView(
    <ServicesContext value={sampleServices}>
      <List />
    </ServicesContext>,
  )
  await expect.poll(order).toBe('abc')
  await beSeen()
  // Waits until the user has had the time to aim at a row.
  await new Promise((resolve) => setTimeout(resolve, 250))
}

/** Waits until a new order is painted. It counts as visible only from then on. */
async function beSeen() {
  for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame)
}

it('opens the chat that the user has touched, even if the order changes meanwhile', async () => {
  await open()

  const before = performance.now()
  arrange('cab')
  await expect.poll(order).toBe('cab')
  touch('pointerdown', 0, before)
  arrange('bca')
  touch('pointerup', 0)
  expect([order(), opened]).toEqual(['cab', ['a']])

  await expect.poll(order, { timeout: 5_000 }).toBe('bca')
  await beSeen()
  touch('pointerdown', 0, performance.now() + 1_000)
  touch('pointerup', 0)
  expect(opened).toEqual(['a', 'b'])
})

it('keeps chats in place under a finger, even if they were loaded later than the first ones', async () => {
  await open()
  arrange('abcdef')
  await expect.poll(order).toBe('abcdef')
  touch('pointerdown', 4)
  arrange('abcfde')
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(order()).toBe('abcdef')
  touch('pointerup', 4)
  expect(opened).toEqual(['e'])
  await expect.poll(order, { timeout: 5_000 }).toBe('abcfde')
})

it('opens no other chat if the touched one has just been deleted', async () => {
  await open()
  const before = performance.now()
  arrange('bc')
  await expect.poll(order).toBe('bc')
  touch('pointerdown', 0, before)
  touch('pointerup', 0)
  expect(opened).toEqual([])
})
