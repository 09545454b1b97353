import { beforeEach, expect, it, vi } from 'vitest'
import { openEnvelopesJob } from '@/infrastructure/adapters/crypto/open_envelopes_job'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { LoadMoreEvent, SendMessageEvent } from '@/presentation/features/private_message/private_message_event'
import { coach, friend } from '../../local_services/people/first_people'
import { connectedPhones } from './connected_phones'
import { createPrivateMessageBloc } from './pages/private_message_holders'

const phones = connectedPhones()
beforeEach(() => {
  vi.stubGlobal('Worker', function openInline() {
    return inlineWorker([openEnvelopesJob])
  })
})

it('speed', { timeout: 300_000 }, async () => {
  const phone = await phones.take(coach)
  const sizes = [10, 4000]
  const { residents } = phones.services
  const peers = sizes.map((messages) => residents.fillInbox(coach.id, { people: 1, messages })[0] ?? '')
  const count = async () => (await phone.device.database.first<{ n: number }>('SELECT COUNT(*) AS n FROM private_messages'))?.n
  await expect.poll(count, { timeout: 200_000, interval: 500 }).toBe(4010)
  await new Promise((r) => setTimeout(r, 2000))
  for (let round = 0; round < 3; round++) {
    for (const [i, peerId] of peers.entries()) {
      const start = performance.now()
      const chat = createPrivateMessageBloc(phone.get, { accountId: coach.id, peerId })
      await new Promise<void>((resolve) => chat.stream.subscribe(({ status }) => status === 'success' && resolve()))
      const opened = performance.now() - start
      if (i === 1) {
        const s = performance.now()
        while (chat.state.messages.length < 4000 && chat.state.olderHistory !== 'complete') {
          chat.add(new LoadMoreEvent())
          await new Promise<void>((resolve) => { const sub = chat.stream.subscribe(({ olderHistory }) => { if (olderHistory !== 'loading') { sub.unsubscribe(); resolve() } }) })
        }
        console.log('all loaded', chat.state.messages.length, Math.round(performance.now() - s))
      }
      const sends: number[] = []
      for (let n = 0; n < 10; n++) {
        const before = performance.now()
        const shown = new Promise<void>((resolve) => { const sub = chat.stream.subscribe(({ messages }) => { if (messages[0]?.payload.content === `m${round}-${n}`) { sub.unsubscribe(); resolve() } }) })
        chat.add(new SendMessageEvent(`m${round}-${n}`))
        await shown
        sends.push(performance.now() - before)
        await new Promise((r) => setTimeout(r, 30))
      }
      console.log(sizes[i], 'opened', opened.toFixed(1), 'sent', sends.map((t) => t.toFixed(1)).join(' '))
      chat.close()
    }
  }
})
