import type { LastMessagePreview } from '@/application/chat/chats/get_decrypted_last_message_preview_use_case'
import type { Chat, ListedChat } from '@/domain/chat/chats/chat'
import { compareChats } from '@/domain/chat/chats/compare_chats'
import { equalValues } from '@/platform/state_holders/equal_values'

/**
 * A chat with the words of its last message. Whatever changes in it makes a new object of it and leaves those of all
 * other chats alone: a row needs to render again only for another object.
 */
export interface ChatViewModel extends ListedChat {
  /** Null until it was opened; that of the message before for the moment that opening the next one takes. */
  readonly preview: LastMessagePreview | null
}

/** Puts chats as they are stored now into the list, in its order. */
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

/** Adds what the last messages of these chats say, unless they are the last ones no more. */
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
