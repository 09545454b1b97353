import type { WorkoutAssignmentStatus } from '@/domain/workout/assignments/workout_assignment'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { documentKeys } from '../offline/workout_document_dao'
import { assignmentStatus } from './workout_assignment_dto'

/** Finds the stored assignments with which an athlete can train offline. */
export class PreparedAssignments {
  constructor(private readonly database: AppDatabase) {}

  /** Returns the status of each assignment that can be trained offline, by the assignment's id. */
  async find(
    accountId: string,
    assignments: readonly { readonly id: string }[],
  ): Promise<ReadonlyMap<string, WorkoutAssignmentStatus>> {
    const prefix = documentKeys.assignment('')
    const found = await this.database.all<{ id: string; status: string | null }>(
      `SELECT substr(document_key,${prefix.length + 1}) AS id, json_extract(value,'$.status') AS status
       FROM workout_local_documents
       WHERE account_id=? AND document_key IN (SELECT value FROM json_each(?))
         AND json_extract(value,'$.canExecute') AND json_array_length(value,'$.sessions')>0`,
      [accountId, JSON.stringify(assignments.map(({ id }) => documentKeys.assignment(id)))],
    )
    return new Map(found.map(({ id, status }) => [id, assignmentStatus(status ?? '')]))
  }
}
