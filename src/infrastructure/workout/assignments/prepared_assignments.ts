import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { WorkoutAssignmentStatus } from '@/domain/workout/assignments/workout_assignment'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { StoredAnswers } from '../offline/stored_answers'
import { documentKeys } from '../offline/workout_document_dao'
import { assignmentStatus, readAssignmentDetails } from './workout_assignment_dto'
import type { WorkoutAssignmentRemoteDataSource } from './workout_assignment_remote_data_source'

const prefix = documentKeys.assignment('')
const ofAccount = `account_id=?1 AND substr(document_key,1,${prefix.length})='${prefix}'`
const isPrepared = `coalesce(json_extract(value,'$.canExecute') AND json_array_length(value,'$.sessions')>0,0)`

/** The stored assignments with which an athlete can train without a network. */
export class PreparedAssignments {
  constructor(
    private readonly database: AppDatabase,
    private readonly remote: WorkoutAssignmentRemoteDataSource,
    private readonly answers: StoredAnswers,
    private readonly guard: Guard,
  ) {}

  /** Those of the assignments that are here, with their status. */
  async find(
    accountId: string,
    ids: readonly string[],
  ): Promise<ReadonlyMap<string, WorkoutAssignmentStatus>> {
    const keys = JSON.stringify(ids.map(documentKeys.assignment))
    const found = await this.list(`${isPrepared} AND document_key IN (SELECT value FROM json_each(?2))`, [
      accountId,
      keys,
    ])
    return new Map(found.map(({ id, status }) => [id, assignmentStatus(status ?? '')]))
  }

  /** Something was paid. What was stored before tells of no sessions, or that they may not be trained. */
  async prepareOthers(accountId: string): Promise<void> {
    for (const { id } of await this.list(`NOT ${isPrepared}`, [accountId])) {
      const read = () =>
        this.answers.find([documentKeys.assignment(id)], () => this.remote.get(id), readAssignmentDetails)
      await this.guard.runBoundary(async () => {
        await AccountContext.run(accountId, read)
      }, 'PreparedAssignments.prepareOthers')
    }
  }

  private list(condition: string, values: string[]): Promise<{ id: string; status: string | null }[]> {
    return this.database.all(
      `SELECT substr(document_key,${prefix.length + 1}) AS id, json_extract(value,'$.status') AS status
       FROM workout_local_documents WHERE ${ofAccount} AND ${condition}`,
      values,
    )
  }
}
