import { expect, it, vi } from 'vitest'
import { success } from '@/core/errors/result'
import { DeleteChatUseCase } from './delete_chat_use_case'

const conversation = { accountId: 'me', peerId: 'peer' }

function setUp() {
  const chats = {
    latestKnownMessageId: async () => 'newest',
    clearChat: vi.fn(async () => {}),
  }
  const sync = { flush: vi.fn() }
  const drafts = { forget: vi.fn(async () => {}) }
  return { chats, drafts, sync, deleteChat: new DeleteChatUseCase(chats, drafts, sync) }
}

it('clears a conversation on this device alone', async () => {
  const { chats, sync, deleteChat } = setUp()
  const params = { peerId: 'peer', forEveryone: false, removeConversation: false }
  expect(await deleteChat.call('me', params)).toEqual(success())
  expect(chats.clearChat).toHaveBeenCalledWith(conversation, 'newest', undefined)
  expect(sync.flush).not.toHaveBeenCalled()
})

it.each([
  [true, false, 'clear', 'everyone'],
  [false, true, 'deleteConversation', 'me'],
  [true, true, 'deleteConversation', 'everyone'],
])(
  'for everyone: %s, with the conversation: %s, is a command',
  async (forEveryone, removeConversation, action, scope) => {
    const { chats, drafts, sync, deleteChat } = setUp()
    const params = { peerId: 'peer', forEveryone, removeConversation }
    expect(await deleteChat.call('me', params)).toEqual(success())
    const command = { requestId: expect.any(String), action, scope, peerUserId: 'peer' }
    expect(chats.clearChat).toHaveBeenCalledWith(conversation, 'newest', command)
    expect(sync.flush).toHaveBeenCalledWith('me')
    expect(drafts.forget).toHaveBeenCalledTimes(removeConversation ? 1 : 0)
  },
)
