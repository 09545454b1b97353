import { type JsonReader, type JsonRecord, orNull, parseJson, record } from '@/core/json/json_reader'
import type { AppDatabase } from '@/infrastructure/database/app_database'

/** The keys of stored documents. Documents whose keys have the same prefix can be listed together. */
export const documentKeys = {
  assignment: (assignmentId: string) => `assignment/${assignmentId}`,
  /** A page of a list. `question`: all parameters of the request, beginning with the sport. */
  assignments: (question: readonly unknown[]) => `assignments/${JSON.stringify(question)}`,
  /** The prefix of all lists of assignments. */
  assignmentLists: 'assignments/',
  history: (assignmentId: string, cursor: string | null) => `history/${assignmentId}/${cursor ?? 'first'}`,
  preview: (assignmentId: string, sessionId: string) => `preview/${assignmentId}/${sessionId}`,
  /** Exists while `PaidAssignments` may still have to fetch programs after a payment. */
  paid: 'paid',
  /** The draft of a program that a coach is writing. `programId` is null for a new program. */
  programDraft: (categoryId: string, programId: string | null) =>
    `program-draft/${programId ?? `new/${categoryId}`}`,
  /** The prefix of all drafts. */
  programDrafts: 'program-draft/',
  /** The session of an unfinished run, as it was when the run was made. */
  runSession: (runId: string) => `run-session/${runId}`,
  /** The prefix of all dashboards. */
  dashboards: 'dashboard/',
  dashboard: (role: string, categoryId: string) => `dashboard/v1/${role}/${categoryId}`,
  /** What is remembered of a program, an assignment or an order, to find the dashboards that a change affects. */
  dashboardEntity: (id: string) => `dashboard-entity/v1/${id}`,
  /** The prefix of all uploads for measurements. */
  measurementUploads: 'measurement-upload/',
}

export interface StoredDocument<T = JsonRecord> {
  readonly key: string
  readonly value: T
}

/** Stores JSON objects of an account: mostly answers of the fitness service, as they were received. */
export class WorkoutDocumentDao {
  constructor(private readonly database: AppDatabase) {}

  async save(accountId: string, key: string, value: JsonRecord): Promise<void> {
    await this.database.upsert('workout_local_documents', rowOf(accountId, key, value))
  }

  /** Returns false if the key exists already. Its document stays as it is. */
  async create(accountId: string, key: string, value: JsonRecord): Promise<boolean> {
    return (
      (await this.database.insertIfAbsent('workout_local_documents', rowOf(accountId, key, value))) !== null
    )
  }

  async get(accountId: string, key: string): Promise<JsonRecord | null> {
    const row = await this.database.first<{ value: string }>(
      'SELECT value FROM workout_local_documents WHERE account_id=? AND document_key=?',
      [accountId, key],
    )
    return row && parseJson(row.value, record, 'Stored document')
  }

  async delete(accountId: string, key: string): Promise<void> {
    await this.database.run('DELETE FROM workout_local_documents WHERE account_id=? AND document_key=?', [
      accountId,
      key,
    ])
  }

  /** Returns the documents whose keys begin with the prefix, ordered by key. Leaves out damaged ones. */
  async list<T>(accountId: string, prefix: string, read: JsonReader<T>): Promise<StoredDocument<T>[]> {
    const rows = await this.database.all<{ document_key: string; value: string }>(
      `SELECT document_key, value FROM workout_local_documents
       WHERE account_id=? AND substr(document_key,1,length(?2))=?2 ORDER BY document_key`,
      [accountId, prefix],
    )
    return rows.flatMap((row) => {
      const value = parseJson(row.value, orNull(read))
      return value === null ? [] : [{ key: row.document_key, value }]
    })
  }

  /** `change` gets the documents whose keys begin with the prefix, and returns those that have to be saved. */
  async change(
    accountId: string,
    prefix: string,
    change: (documents: readonly StoredDocument[]) => readonly StoredDocument[],
  ): Promise<void> {
    await this.database.transaction(async () => {
      const changed = change(await this.list(accountId, prefix, record))
      for (const { key, value } of changed) await this.save(accountId, key, value)
    })
  }

  /**
   * Deletes the profiles that earlier versions stored, because they contain details that people show only to their
   * coach.
   */
  async deleteSportsProfiles(): Promise<void> {
    // The condition on `account_id` lets SQLite use the index. Reading all documents at each start would be slow.
    await this.database.run(
      `DELETE FROM workout_local_documents
       WHERE account_id IN (SELECT DISTINCT account_id FROM workout_local_documents)
       AND document_key GLOB 'sports-profile/*'`,
    )
  }

  async deleteAll(accountId: string, prefix: string): Promise<void> {
    await this.database.run(
      'DELETE FROM workout_local_documents WHERE account_id=? AND substr(document_key,1,length(?2))=?2',
      [accountId, prefix],
    )
  }
}

const rowOf = (accountId: string, key: string, value: JsonRecord) => ({
  account_id: accountId,
  document_key: key,
  value: JSON.stringify(value),
})
