import { changeWork } from '@/infrastructure/chat/changes/change_work'
import { chatWork } from '@/infrastructure/chat/chats/chat_work'
import { applyDeliveryFrontier } from '@/infrastructure/chat/delivery/ordinary_delivery_dao'
import { storeHistoryPage } from '@/infrastructure/chat/history/history_page_dao'
import { messageWork } from '@/infrastructure/chat/messages/message_work'
import { discardDraft, rejectDraft } from '@/infrastructure/chat/messages/outbound_message_dao'
import {
  createWorkoutRun,
  measureWorkoutRun,
  planWorkoutRun,
} from '@/infrastructure/workout/runs/workout_run_work'
import type { WorkerStores } from '@/platform/database/serve_database'
import { AppDatabase } from './app_database'

/** The functions that the database's worker runs. The page calls them by their names. */
export const workerStores: WorkerStores<AppDatabase> = {
  open: (statements) => new AppDatabase(statements),
  work: [
    ...chatWork,
    ...messageWork,
    ...changeWork,
    applyDeliveryFrontier,
    rejectDraft,
    discardDraft,
    storeHistoryPage,
    planWorkoutRun,
    createWorkoutRun,
    measureWorkoutRun,
  ],
}
