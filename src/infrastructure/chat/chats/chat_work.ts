import type { RecoveredChat } from '@/domain/chat/chats/chat_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { defineDatabaseWork } from '@/platform/database/database_work'
import { ChatDao } from './chat_dao'
import { ChatPreviewDao } from './chat_preview_dao'

/** `now` is the time of the application's clock, which the database's worker cannot read. */
interface Timed<Input> {
  readonly input: Input
  readonly now: number
}

export const mergeRecoveredChats = defineDatabaseWork(
  'mergeRecoveredChats',
  async (database: AppDatabase, { input, now }: Timed<readonly RecoveredChat[]>) => {
    const previews = new ChatPreviewDao(database, now)
    for (const news of input) await previews.recover(news)
    const [first] = input
    if (!first) return []
    const chats = await new ChatDao(database).getByPeerIds(
      first.chat.userAccountId,
      input.map(({ chat }) => chat.peerId),
    )
    return input.flatMap((news) => chats.find(({ peerId }) => peerId === news.chat.peerId) ?? [])
  },
)

export const markAsRead = defineDatabaseWork(
  'markAsRead',
  (database: AppDatabase, { input, now }: Timed<Conversation>) =>
    new ChatPreviewDao(database, now).markAsRead(input),
)

export const refreshPreview = defineDatabaseWork(
  'refreshPreview',
  async (database: AppDatabase, { input, now }: Timed<Conversation>) => {
    await new ChatPreviewDao(database, now).refresh(input)
  },
)

export const chatWork = [mergeRecoveredChats, markAsRead, refreshPreview]
