import type { WorkerStores } from '@/platform/database/serve_database'
import { AppDatabase } from './app_database'
import {
  applyConversationChanges,
  applyMessageChanges,
  clearConversation,
  removeOldestMessages,
} from './daos/chat_changes/chat_change_dao'
import { chatWork } from './daos/chats/chat_work'
import { storeHistoryPage } from './daos/history/history_page_dao'
import { messageWork } from './daos/private_messages/message_work'
import { rejectDraft } from './daos/private_messages/outbound_message_dao'
import { applyTimedChange, removeExpiredMessages } from './daos/private_messages/timed_message_dao'

/** What the database's worker can be asked for by name. */
export const workerStores: WorkerStores<AppDatabase> = {
  open: (statements) => new AppDatabase(statements),
  work: [
    ...chatWork,
    ...messageWork,
    rejectDraft,
    storeHistoryPage,
    applyMessageChanges,
    applyConversationChanges,
    removeOldestMessages,
    clearConversation,
    applyTimedChange,
    removeExpiredMessages,
  ],
}
