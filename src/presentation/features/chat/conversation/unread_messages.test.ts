import { EMPTY } from 'rxjs'
import { expect, it } from 'vitest'
import { messageId } from '@/domain/test/sample_ids'
import { SampleChat } from '../test/sample_chat'
import { shownMessage } from '../test/shown_message'
import { UnreadMessages } from './unread_messages'
import { WayToMessage } from './way_to_message'

it('shows the place of the first unread message, even if that message is deleted while older ones are loading', async () => {
  const all = Array.from({ length: 900 }, (_, index) => shownMessage(900 - index))
  const chat = new SampleChat({ messages: all.slice(0, 30), olderHistory: 'more' })
  const shown: unknown[] = []
  const context = {
    conversation: chat.conversation,
    get state() {
      return chat.state
    },
    isClosed: false,
    patch: (changes: object) => chat.show(changes),
    announce: (effect: unknown) => void shown.push(effect),
    tell: (failure: unknown) => void shown.push(failure),
    own: () => {},
    changes: EMPTY,
    begin: () => () => true,
  }
  const load = async () => {
    const { length } = chat.state.messages
    const messages = all.slice(0, length + 30).filter(({ localId }) => localId !== 700)
    chat.show({ messages, olderHistory: length >= 870 ? 'complete' : 'more' })
  }
  const messages = {
    getFirstUnread: async () => ({ localId: 700, messageId: messageId(700) }),
    getUnreadCount: async () => 100,
  }
  const way = new WayToMessage(context, { load })
  const unread = new UnreadMessages(
    context,
    { changes: EMPTY },
    way,
    { leapTo: async () => {} },
    {
      messages,
    },
  )
  await unread.showFirst()
  expect(shown).toEqual([{ name: 'showMessage', localId: 699, as: 'firstUnread' }])
  expect(chat.state.messages.length).toBeLessThan(300)
})
