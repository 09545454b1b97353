import { expect, it, vi } from 'vitest'
import { StorageFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import { DeleteChatUseCase } from './delete_chat_use_case'

const conversation = { accountId: 'me', peerId: 'peer' }

function setUp() {
  const chats = {
    latestKnownMessageId: async () => 'newest',
    clearChat: vi.fn(async () => {}),
  }
  const sync = { flush: vi.fn() }
  const words = { idsToClear: async () => ['draft'], remove: vi.fn() }
  const recordings = { clearWith: (_: unknown, clear: () => Promise<void>) => clear() }
  const deleteChat = new DeleteChatUseCase(chats, { of: () => words }, recordings, sync)
  return { chats, words, sync, deleteChat }
}

it('clears a conversation on this device only, without a command to the service', async () => {
  const { chats, sync, deleteChat } = setUp()
  const params = { peerId: 'peer', forEveryone: false, removeConversation: false }
  expect(await deleteChat.call('me', params)).toEqual(success())
  expect(chats.clearChat).toHaveBeenCalledWith(conversation, 'newest', undefined, ['draft'])
  expect(sync.flush).not.toHaveBeenCalled()
})

it.each([
  [true, false, 'clear', 'everyone'],
  [false, true, 'deleteConversation', 'me'],
  [true, true, 'deleteConversation', 'everyone'],
])(
  'sends a command to the service: for everyone: %s, deletes the conversation: %s',
  async (forEveryone, removeConversation, action, scope) => {
    const { chats, words, sync, deleteChat } = setUp()
    const params = { peerId: 'peer', forEveryone, removeConversation }
    expect(await deleteChat.call('me', params)).toEqual(success())
    const command = { requestId: expect.any(String), action, scope, peerUserId: 'peer' }
    expect(chats.clearChat).toHaveBeenCalledWith(conversation, 'newest', command, ['draft'])
    expect(sync.flush).toHaveBeenCalledWith('me')
    expect(words.remove).toHaveBeenCalledWith(['draft'])
  },
)

it('keeps the unsent text if the conversation could not be deleted', async () => {
  const { chats, words, deleteChat } = setUp()
  chats.clearChat.mockRejectedValueOnce(new Error('full'))
  const params = { peerId: 'peer', forEveryone: true, removeConversation: true }
  expect(await deleteChat.call('me', params)).toEqual(failed(new StorageFailure()))
  expect(words.remove).not.toHaveBeenCalled()
})
