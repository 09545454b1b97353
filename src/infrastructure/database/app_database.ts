import { Database } from '@/platform/database/database'
import type { StatementRunner } from '@/platform/database/statement_runner'
import { schemaOf, type Tables } from '@/platform/database/table'
import { type ChatChangeCursor, chatChangeCursor } from './tables/chat_change_cursor'
import { type ChatControlHead, chatControlHead } from './tables/chat_control_head'
import { type ChatDeliveryOutbox, chatDeliveryOutbox } from './tables/chat_delivery_outbox'
import { type ChatLocalClear, chatLocalClear } from './tables/chat_local_clear'
import { type ChatLocalMessageDelete, chatLocalMessageDelete } from './tables/chat_local_message_delete'
import { type ChatMediaCleanup, chatMediaCleanup } from './tables/chat_media_cleanup'
import { type ChatPendingCommand, chatPendingCommand } from './tables/chat_pending_command'
import { type Chats, chats } from './tables/chats'
import { type NotificationEntries, notificationEntries } from './tables/notification_entries'
import { type OrdinaryDeliveryAck, ordinaryDeliveryAck } from './tables/ordinary_delivery_ack'
import {
  type OrdinaryHistoryUnreadExclusion,
  ordinaryHistoryUnreadExclusion,
} from './tables/ordinary_history_unread_exclusion'
import { type PaymentAttempts, paymentAttempts } from './tables/payment_attempts'
import { type PaymentOperationLocks, paymentOperationLocks } from './tables/payment_operation_locks'
import { type PrivateMessages, privateMessages } from './tables/private_messages'
import { type PushReceipts, pushReceipts } from './tables/push_receipts'
import { type UserAccounts, userAccounts } from './tables/user_accounts'
import { type UserProfiles, userProfiles } from './tables/user_profiles'
import { type UserSettings, userSettings } from './tables/user_settings'
import { type WorkoutLocalDocuments, workoutLocalDocuments } from './tables/workout_local_documents'
import { type WorkoutMediaDownloads, workoutMediaDownloads } from './tables/workout_media_downloads'
import { type WorkoutMovementUploads, workoutMovementUploads } from './tables/workout_movement_uploads'
import { type WorkoutRuns, workoutRuns } from './tables/workout_runs'

export interface AppTables {
  user_accounts: UserAccounts
  private_messages: PrivateMessages
  chats: Chats
  user_profiles: UserProfiles
  user_settings: UserSettings
  workout_local_documents: WorkoutLocalDocuments
  workout_runs: WorkoutRuns
  workout_movement_uploads: WorkoutMovementUploads
  workout_media_downloads: WorkoutMediaDownloads
  payment_attempts: PaymentAttempts
  payment_operation_locks: PaymentOperationLocks
  notification_entries: NotificationEntries
  push_receipts: PushReceipts
  chat_pending_command: ChatPendingCommand
  chat_local_message_delete: ChatLocalMessageDelete
  chat_local_clear: ChatLocalClear
  chat_control_head: ChatControlHead
  chat_change_cursor: ChatChangeCursor
  chat_delivery_outbox: ChatDeliveryOutbox
  chat_media_cleanup: ChatMediaCleanup
  ordinary_delivery_ack: OrdinaryDeliveryAck
  ordinary_history_unread_exclusion: OrdinaryHistoryUnreadExclusion
}

const tables: Tables<AppTables> = {
  user_accounts: userAccounts,
  private_messages: privateMessages,
  chats,
  user_profiles: userProfiles,
  user_settings: userSettings,
  workout_local_documents: workoutLocalDocuments,
  workout_runs: workoutRuns,
  workout_movement_uploads: workoutMovementUploads,
  workout_media_downloads: workoutMediaDownloads,
  payment_attempts: paymentAttempts,
  payment_operation_locks: paymentOperationLocks,
  notification_entries: notificationEntries,
  push_receipts: pushReceipts,
  chat_pending_command: chatPendingCommand,
  chat_local_message_delete: chatLocalMessageDelete,
  chat_local_clear: chatLocalClear,
  chat_control_head: chatControlHead,
  chat_change_cursor: chatChangeCursor,
  chat_delivery_outbox: chatDeliveryOutbox,
  chat_media_cleanup: chatMediaCleanup,
  ordinary_delivery_ack: ordinaryDeliveryAck,
  ordinary_history_unread_exclusion: ordinaryHistoryUnreadExclusion,
}

/**
 * A change of the schema needs a new version number, and a migration for existing files. There are no migrations yet.
 */
export const appSchema = schemaOf(1, tables)

/** The database of this installation. All accounts share it: most tables have a column for the account's user id. */
export class AppDatabase extends Database<AppTables> {
  constructor(statements: StatementRunner) {
    super(statements, tables)
  }
}
