import { type JsonReader, type JsonRecord, orNull, parseJson, record } from '@/core/json/json_reader'
import type { AppDatabase } from '@/infrastructure/database/app_database'

/** The keys under which documents are kept; what lies under one prefix is found together. */
export const documentKeys = {
  assignment: (assignmentId: string) => `assignment/${assignmentId}`,
  /** A page of a list, by everything that was asked for. */
  assignments: (question: readonly unknown[]) => `assignments/${JSON.stringify(question)}`,
  history: (assignmentId: string, cursor: string | null) => `history/${assignmentId}/${cursor ?? 'first'}`,
  preview: (assignmentId: string, sessionId: string) => `preview/${assignmentId}/${sessionId}`,
  /** That something was paid which is perhaps not here yet. */
  paid: 'paid',
  /** What a coach is writing; without a program it is a new one. */
  programDraft: (categoryId: string, programId: string | null) =>
    `program-draft/${programId ?? `new/${categoryId}`}`,
  /** The beginning of them all. */
  programDrafts: 'program-draft/',
  /** The session of an unfinished run, as it was when the run was made. */
  runSession: (runId: string) => `run-session/${runId}`,
  /** The beginning of the next. */
  dashboards: 'dashboard/',
  dashboard: (role: string, categoryId: string) => `dashboard/v1/${role}/${categoryId}`,
  /** What is remembered of a program, an assignment or an order, to know which numbers its change concerns. */
  dashboardEntity: (id: string) => `dashboard-entity/v1/${id}`,
  /** The beginning of them all. */
  measurementUploads: 'measurement-upload/',
}

/** JSON objects of an account: mostly answers of the fitness service, as they were received. */
export class WorkoutDocumentDao {
  constructor(private readonly database: AppDatabase) {}

  async save(accountId: string, key: string, value: JsonRecord): Promise<void> {
    await this.database.upsert('workout_local_documents', rowOf(accountId, key, value))
  }

  /** False when the key is taken: what stands there stays. */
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

  /** The documents whose keys begin so, in the order of the keys. A damaged one takes no other away. */
  async list<T>(
    accountId: string,
    prefix: string,
    read: JsonReader<T>,
  ): Promise<{ key: string; value: T }[]> {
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

  /** Earlier versions kept them, with what people show only to their coach. */
  async deleteSportsProfiles(): Promise<void> {
    // With the accounts it finds them by the index: each start asks, and reading all documents would hold up others.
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
