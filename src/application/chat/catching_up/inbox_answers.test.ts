import { expect, it } from 'vitest'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import { messageId } from '@/domain/test/sample_ids'
import { readInboxPreviews, readInboxWindow } from './inbox_answers'
import { inboxChat, showsRemovedMessage } from './inbox_chat'

const heads = (...ids: string[]) => ids.map((withId) => ({ withId }))
const conversation = { withId: 'a', conversationType: 1 }

it.each<[string, object]>([
  ['too many conversations', { heads: heads(...Array.from({ length: 101 }, (_, n) => String(n))) }],
  ['the same conversation twice', { heads: heads('a', 'a') }],
  ['further pages but no cursor', { heads: heads('a'), hasMore: true }],
  ['the same cursor again', { heads: heads('a'), hasMoreOlder: true, nextCursor: 'here' }],
  ['previews of other conversations', { heads: heads('b'), conversations: [conversation] }],
])('refuses a page of the inbox with %s', (_, answer) => {
  expect(() => readInboxWindow('here')(answer)).toThrow()
})

it.each<[object, isSound: boolean]>([
  [{ conversations: [conversation], remainingPeers: ['b'] }, true],
  [{ conversations: [conversation, conversation] }, false],
  [{ conversations: [conversation], remainingPeers: ['a'] }, false],
  [{ remainingPeers: ['c'] }, false],
])('previews of the peers a and b: %j is valid: %s', (answer, isSound) => {
  const read = () => readInboxPreviews(['a', 'b'])(answer)
  if (isSound) expect(read).not.toThrow()
  else expect(read).toThrow()
})

it('refuses a preview whose sender is not part of the conversation', () => {
  const told = (senderUserId: string) => {
    const last = { lastMessageId: messageId(1), lastMessage: '{"content":"words"}', senderUserId }
    const [summary] = readInboxPreviews(['a'])({
      conversations: [{ ...conversation, ...last }],
    }).conversations
    return summary && inboxChat('me', summary, 0)
  }
  expect(told('a')?.chat.lastMessage).toContain('words')
  expect(() => told('b')).toThrow('Invalid preview participant')
})

it.each<[shown: number | null, last: number | null, head: number | null, isRemoved: boolean]>([
  [2, 1, 2, true],
  [2, null, 2, true],
  [2, 2, 2, false],
  // The chat knows something newer than the server did when it was asked.
  [3, 1, 2, false],
  [null, 1, 2, false],
])('chat shows %s, server has %s as last, %s as newest: removed: %s', (shown, last, head, isRemoved) => {
  const id = (n: number | null) => (n === null ? null : messageId(n))
  const chat = emptyChat('me', 'a')
  const told = { ...chat, lastMessageId: id(last), headMessageId: id(head) }
  expect(showsRemovedMessage({ ...chat, lastMessageId: id(shown) }, told)).toBe(isRemoved)
})
