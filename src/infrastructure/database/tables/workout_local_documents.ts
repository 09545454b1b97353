import type { Table } from '@/platform/database/table'

/** JSON objects that are needed offline: mostly objects from the server, but also drafts, for example. */
export interface WorkoutLocalDocuments {
  account_id: string
  /** Begins with the kind of document. */
  document_key: string
  value: string
}

export const workoutLocalDocuments: Table<WorkoutLocalDocuments> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "workout_local_documents" (
      "account_id" TEXT NOT NULL,
      "document_key" TEXT NOT NULL,
      "value" TEXT NOT NULL,
      PRIMARY KEY ("account_id", "document_key")
    )`,
  ],
}
