import { expect, it } from 'vitest'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { sampleServices } from '@/presentation/gallery/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { LoadMoreEvent } from '../private_message_event'
import { SampleChat } from '../test/sample_chat'
import { longConversation, sampleMessage } from '../test/sample_conversation'
import { MessageList } from './message_list'

const all = longConversation(500)

async function open(chat: SampleChat) {
  showView(
    <ServicesContext value={sampleServices}>
      <div style={{ height: 800, display: 'flex', flexDirection: 'column' }}>
        <MessageList chat={chat} />
      </div>
    </ServicesContext>,
  )
  await expect.poll(() => document.querySelector('[role="feed"]')).not.toBeNull()
  const view = document.querySelector('[role="feed"]') as HTMLElement
  await settle()
  return view
}

const settle = async () => {
  for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame)
}
const placeOf = (localId: number) =>
  document.querySelector(`[data-message="${localId}"]`)?.getBoundingClientRect().top

it.each([
  ['near the newest end', 300],
  ['at the oldest message', 100_000],
])('%s, nothing moves under the finger when something comes, grows or goes', async (_, offset) => {
  const chat = new SampleChat({ messages: all.slice(0, 30), olderHistory: 'more' })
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
  expect(chat.asked).toContainEqual(new LoadMoreEvent())
  await holdsStill(() => chat.show({ messages: all.slice(0, 60) }))
  await holdsStill(() => chat.show({ messages: all.slice(0, 90) }))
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
