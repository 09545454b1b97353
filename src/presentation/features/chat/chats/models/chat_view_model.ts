import type { LastMessagePreview } from '@/application/chat/chats/get_decrypted_last_message_preview_use_case'
import type { Chat, ListedChat } from '@/domain/chat/chats/chat'
import { compareChats } from '@/domain/chat/chats/compare_chats'
import { equalValues } from '@/platform/state_holders/equal_values'

/**
 * A chat with its decrypted last message. These objects are immutable: a change replaces the object of the changed chat
 * only, so that no other row renders again.
 */
export interface ChatViewModel extends ListedChat {
  /**
   * Null before the first attempt to decrypt, and if there is nothing to decrypt. While a new message is being
   * decrypted, this is still the old one.
   */
  readonly preview: LastMessagePreview | null
}

/** Returns the sorted list, with these stored chats added or replaced. */
export function mergeChats(
  shown: readonly ChatViewModel[],
  news: readonly ListedChat[],
): readonly ChatViewModel[] {
  const chats = new Map(shown.map((chat) => [chat.peerId, chat]))
  for (const chat of news) {
    const known = chats.get(chat.peerId)
    const merged = { ...chat, preview: known?.preview ?? null }
    if (!equalValues(merged, known)) chats.set(chat.peerId, merged)
  }
  return [...chats.values()].sort(compareChats)
}

/** Returns the list with these decrypted messages added, except where a chat has another last message by now. */
export function addPreviews(
  shown: readonly ChatViewModel[],
  chats: readonly Chat[],
  previews: readonly (LastMessagePreview | null)[],
): readonly ChatViewModel[] {
  const opened = new Map(
    chats.map((chat, index) => [chat.peerId, { chat, preview: previews[index] ?? null }]),
  )
  return shown.map((chat) => {
    const found = opened.get(chat.peerId)
    return found?.chat.lastMessage === chat.lastMessage ? { ...chat, preview: found.preview } : chat
  })
}
