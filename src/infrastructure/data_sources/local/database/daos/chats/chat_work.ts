/*
 * Turns the chat DAOs into named pieces of work that run in the database's worker. `define` wraps
 * each one: the input arrives together with `now`, fresh DAOs are opened over the database, and
 * the function gets both. Work that changes a chat row by merging, recovering or refreshing reads
 * the row again afterwards, so the caller receives what is stored and not what it sent.
 */
import type { Chat } from '@/domain/entities/chat/chat'
import type { Conversation } from '@/domain/entities/chat/conversation'
import type { RecoveredChat, SeenRange, StoredMessage } from '@/domain/repositories/chat_repository'
import { defineDatabaseWork } from '@/platform/database/database_work'
import type { AppDatabase } from '../../app_database'
import { ChatDao } from './chat_dao'
import { ChatMergeDao } from './chat_merge_dao'
import { ChatPreviewDao } from './chat_preview_dao'

/** Work for the worker. `now` is the application's clock, which only the page can read. */
function define<Input, Output>(
  name: string,
  run: (stores: ReturnType<typeof open>, input: Input) => Promise<Output>,
) {
  return defineDatabaseWork(name, (database: AppDatabase, { input, now }: { input: Input; now: number }) =>
    run(open(database, now), input),
  )
}

/**
 * Opened for each call, because the merge and preview DAOs hold that call's `now`.
 */
const open = (database: AppDatabase, now: number) => ({
  chats: new ChatDao(database),
  merges: new ChatMergeDao(database, now),
  previews: new ChatPreviewDao(database, now),
})

export const upsertChat = define('upsertChat', async ({ chats, merges }, chat: Chat) => {
  await merges.merge(conversationOf(chat), () => chat)
  return chats.getByUserAndPeer(conversationOf(chat))
})

/**
 * Takes the chats one after another in the given order. A chat named twice is also returned twice,
 * each time as it stood after that step.
 */
export const mergeRecoveredChats = define(
  'mergeRecoveredChats',
  async ({ chats, previews }, recovered: readonly RecoveredChat[]) => {
    const merged: Chat[] = []
    for (const news of recovered) {
      await previews.recover(news)
      const after = await chats.getByUserAndPeer(conversationOf(news.chat))
      // A chat that has no row after the recovery is left out, so the result can be shorter than
      // the input.
      if (after) merged.push(after)
    }
    return merged
  },
)

export const markAsRead = define('markAsRead', ({ previews }, conversation: Conversation) =>
  previews.markAsRead(conversation),
)

export const refreshPreview = define(
  'refreshPreview',
  async (
    { chats, previews },
    { removedIds, ...conversation }: Conversation & { removedIds: ReadonlySet<string> },
  ) => {
    // `removedIds` travels in the same input object and is split off, which leaves just the
    // conversation's key for both calls.
    await previews.refresh(conversation, removedIds)
    return chats.getByUserAndPeer(conversation)
  },
)

export const projectLiveMessage = define('projectLiveMessage', ({ previews }, message: StoredMessage) =>
  previews.projectLiveMessage(message),
)

export const confirmSendAckPreview = define('confirmSendAckPreview', ({ previews }, message: StoredMessage) =>
  previews.confirmSendAckPreview(message),
)

export const projectOutgoingRangeSeen = define('projectOutgoingRangeSeen', ({ previews }, range: SeenRange) =>
  previews.projectOutgoingRangeSeen(range),
)

export const projectOutgoingTimedSeen = define(
  'projectOutgoingTimedSeen',
  ({ previews }, message: StoredMessage) => previews.projectOutgoingTimedSeen(message),
)

/**
 * The worker's table is filled from this list, so new work has to be added here as well as
 * defined.
 */
export const chatWork = [
  upsertChat,
  mergeRecoveredChats,
  markAsRead,
  refreshPreview,
  projectLiveMessage,
  confirmSendAckPreview,
  projectOutgoingRangeSeen,
  projectOutgoingTimedSeen,
]

function conversationOf({ userAccountId: accountId, peerId }: Chat): Conversation {
  return { accountId, peerId }
}
