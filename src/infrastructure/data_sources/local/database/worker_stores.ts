/*
 * Gathers the work of the DAOs into one table for the database's worker.
 */
import type { WorkerStores } from '@/platform/database/serve_database'
import { AppDatabase } from './app_database'
import { changeWork } from './daos/chat_changes/change_work'
import { chatWork } from './daos/chats/chat_work'
import { applyDeliveryFrontier } from './daos/delivery/ordinary_delivery_dao'
import { storeHistoryPage } from './daos/history/history_page_dao'
import { messageWork } from './daos/private_messages/message_work'
import { discardDraft, rejectDraft } from './daos/private_messages/outbound_message_dao'

/** What the database's worker can be asked for by name. */
export const workerStores: WorkerStores<AppDatabase> = {
  // Work is handed this `AppDatabase` and opens the DAOs it needs by itself, as `chatWork` does,
  // so none are made here.
  open: (statements) => new AppDatabase(statements),
  work: [
    ...chatWork,
    ...messageWork,
    ...changeWork,
    applyDeliveryFrontier,
    rejectDraft,
    discardDraft,
    storeHistoryPage,
  ],
}
