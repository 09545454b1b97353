import { expect, it, vi } from 'vitest'
import { success } from '@/core/errors/result'
import type { UserSetting } from '@/domain/settings/user_setting'
import { ChatClearanceService } from './chat_clearance_service'
import { MessageGarbageCollectorService } from './message_garbage_collector_service'

it('deletes the messages of a cleared chat in batches, and then the setting that remembers the clearing', async () => {
  const setting = (key: string, value: string): UserSetting => ({ accountId: 'me', key, value })
  const damaged = [
    setting('chat.last_cleared_at.', '5'),
    setting('chat.last_cleared_at.b', 'soon'),
    setting('chat.lastXcleared_at.c', '5'),
  ]
  const stored = [...damaged, setting('chat.last_cleared_at.peer', '5')]
  const settings = {
    get: async () => success(null),
    getByKeyPrefix: async () => success(stored),
    delete: vi.fn(async () => success()),
  }
  const batches = [1000, 1000, 500]
  const deleteMessagesBeforeForChat = vi.fn(async () => {
    expect(settings.delete).not.toHaveBeenCalled()
    return batches.shift() ?? 0
  })
  const refreshPreview = vi.fn(async () => {})
  await new MessageGarbageCollectorService(
    new ChatClearanceService(settings),
    { deleteMessagesBeforeForChat },
    { refreshPreview },
    settings,
  ).runForAllClearedChats()

  const conversation = { accountId: 'me', peerId: 'peer' }
  expect(deleteMessagesBeforeForChat.mock.calls).toEqual(Array(3).fill([conversation, 5]))
  expect(refreshPreview).toHaveBeenCalledExactlyOnceWith(conversation)
  const key = 'chat.last_cleared_at.peer'
  expect(settings.delete).toHaveBeenCalledExactlyOnceWith({ accountId: 'me', key })
})
