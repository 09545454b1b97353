import type { Table } from '@/platform/database/table'

/** Server objects of an account, kept as JSON for use without a connection. */
export interface WorkoutLocalDocuments {
  account_id: string
  /** Its prefix tells the kind of document. */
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
