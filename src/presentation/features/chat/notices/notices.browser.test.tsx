import { expect, it } from 'vitest'
import { page } from 'vitest/browser'
import { showView } from '@/presentation/shared/testing/show_view'
import { SampleChat } from '../test/sample_chat'
import { sampleMessage } from '../test/sample_conversation'
import { useChatNotices } from './use_chat_notices'

function Notices({ chat }: { chat: SampleChat }) {
  useChatNotices(chat, () => null)
  return null
}

it('closes the notice about a chat request once the peer has answered', async () => {
  const chat = new SampleChat({ messages: [sampleMessage(1, 'hi', { isMine: true })] })
  showView(<Notices chat={chat} />)
  const title = page.getByText('Chat request sent')
  await expect
    .poll(() => {
      chat.tell({ name: 'sendFeedback', messageKey: 'chat.request_sent' })
      return title.query()
    })
    .not.toBeNull()
  chat.show({ messages: [sampleMessage(2, 'hello'), ...chat.state.messages] })
  await expect.poll(() => title.query()).toBeNull()
  chat.tell({ name: 'sendFeedback', messageKey: 'chat.request_sent' })
  await new Promise(requestAnimationFrame)
  expect(title.query()).toBeNull()
})
