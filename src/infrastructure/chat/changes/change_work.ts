import type { ConversationChange, MessageChange } from '@/domain/chat/chats/chat_change'
import type { ConversationCommand } from '@/domain/chat/chats/chat_command'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { TimedChange } from '@/domain/chat/chats/timed_change'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { defineDatabaseWork } from '@/platform/database/database_work'
import { ChatDao } from '../chats/chat_dao'
import { ChatPreviewDao } from '../chats/chat_preview_dao'
import { ChatControlDao } from '../controls/chat_control_dao'
import { PendingClearingDao } from '../controls/pending_clearing_dao'
import { PendingCommandDao } from '../controls/pending_command_dao'
import { UnsentWordsDao } from '../messages/unsent_words_dao'
import { ChatChangeDao } from './chat_change_dao'
import { MessageRemovalDao } from './message_removal_dao'
import { TimedMessageDao } from './timed_message_dao'

// Changes to stored messages. Each function is one transaction, which also updates the chats. So the chat list never
// shows a removed message, even if the application is stopped in between. Only `removeOldestMessages` leaves the chats
// to the clearing that follows it.

const open = (database: AppDatabase, now: number) => ({
  changes: new ChatChangeDao(database),
  removals: new MessageRemovalDao(database),
  timed: new TimedMessageDao(database),
  chats: new ChatDao(database),
  clearings: new PendingClearingDao(database),
  commands: new PendingCommandDao(database),
  controls: new ChatControlDao(database),
  words: new UnsentWordsDao(database),
  refreshChat: (conversation: Conversation, removedIds?: readonly string[]) =>
    new ChatPreviewDao(database, now).refresh(conversation, removedIds),
  refreshCleared: (conversation: Conversation) =>
    new ChatPreviewDao(database, now).refreshCleared(conversation),
  now,
})

/** `now` is the time of the application's clock, which the database's worker cannot read. */
function define<Input, Output>(
  name: string,
  run: (stores: ReturnType<typeof open>, input: Input) => Promise<Output>,
) {
  return defineDatabaseWork(name, (database: AppDatabase, { input, now }: { input: Input; now: number }) =>
    run(open(database, now), input),
  )
}

interface MessageChanges {
  readonly conversation: Conversation
  readonly changes: readonly MessageChange[]
}

export const applyMessageChanges = define(
  'applyMessageChanges',
  async (stores, { conversation, changes }: MessageChanges) => {
    await stores.changes.applyMessageChanges(conversation, changes, stores.now)
    const removed = changes.filter(({ action }) => action === 'delete').map(({ messageId }) => messageId)
    await stores.refreshChat(conversation, removed)
  },
)

interface ConversationChanges {
  readonly accountId: string
  readonly changes: readonly ConversationChange[]
}

export const applyConversationChanges = define(
  'applyConversationChanges',
  async (stores, { accountId, changes }: ConversationChanges) => {
    const applied = await stores.changes.applyConversationChanges(accountId, changes, stores.now)
    for (const { peerUserId: peerId } of applied) await stores.refreshCleared({ accountId, peerId })
  },
)

interface Clearing {
  readonly conversation: Conversation
  readonly boundary: string
}

/** Removes the oldest part of a long history. Call this until it returns false, before the conversation is cleared. */
export const removeOldestMessages = define(
  'removeOldestMessages',
  ({ removals }, { conversation, boundary }: Clearing) => removals.removeOldest(conversation, boundary),
)

interface LastClearing {
  readonly conversation: Conversation
  /** The newest message that may be cleared; null if this device knows of no message that has reached the server. */
  readonly boundary: string | null
  /**
   * The command that makes the server clear the conversation, too; the server may refuse it. Without a command, only
   * this device clears the conversation.
   */
  readonly command?: ConversationCommand
  /** The ids of unsent texts in `ConversationWords` that are cleared as well. */
  readonly wordsIds?: readonly string[]
}

export const clearConversation = define(
  'clearConversation',
  async (
    { chats, clearings, commands, controls, removals, words, refreshCleared, now },
    { conversation, boundary, command, wordsIds = [] }: LastClearing,
  ) => {
    const askedBefore = await clearings.dropUndecided(conversation)
    const clearedBefore = askedBefore ?? (await controls.clearedThrough(conversation))
    // If the user was asked whether to clear newer messages as well, and clears the conversation again, that means yes.
    const meansAll = !command || askedBefore !== null
    const clearedThrough = meansAll ? boundary : await clearings.meantThrough(conversation, boundary)
    await removals.clearAll(conversation, clearedThrough, now)
    if (command) await commands.queue(conversation.accountId, { ...command, clearedThrough, clearedBefore })
    await words.noteGone(conversation, wordsIds)
    if (command?.action !== 'deleteConversation') return refreshCleared(conversation)
    await words.forgetRefused(conversation)
    await chats.deleteChat(conversation)
  },
)

interface Expiry {
  readonly accountId: string
  readonly ids: readonly number[]
}

export const removeExpiredMessages = define(
  'removeExpiredMessages',
  async ({ timed, refreshChat, now }, { accountId, ids }: Expiry) => {
    const removed = await timed.removeExpired(accountId, ids, now)
    for (const peerId of new Set(removed.map((message) => message.peerId))) {
      await refreshChat({ accountId, peerId })
    }
    return removed
  },
)

interface TimedChangeInput {
  readonly conversation: Conversation
  readonly change: TimedChange
  readonly isVerified: boolean
}

export const applyTimedChange = define(
  'applyTimedChange',
  async ({ timed, refreshChat, now }, { conversation, change, isVerified }: TimedChangeInput) => {
    const isApplied = await timed.apply(conversation, change, isVerified, now)
    if (isApplied) await refreshChat(conversation, change.action === 'delete' ? [change.messageId] : [])
    return isApplied
  },
)

export const changeWork = [
  applyMessageChanges,
  applyConversationChanges,
  removeOldestMessages,
  clearConversation,
  removeExpiredMessages,
  applyTimedChange,
]
