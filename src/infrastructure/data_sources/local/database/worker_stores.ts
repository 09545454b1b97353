import type { WorkerStores } from '@/platform/database/serve_database'
import { AppDatabase } from './app_database'
import { chatWork } from './daos/chats/chat_work'
import { storeReceived } from './daos/private_messages/incoming_message_dao'
import { confirmSend } from './daos/private_messages/send_ack_dao'

/** What the database's worker can be asked for by name. */
export const workerStores: WorkerStores<AppDatabase> = {
  open: (statements) => new AppDatabase(statements),
  work: [...chatWork, storeReceived, confirmSend],
}
