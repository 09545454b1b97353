import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { StoredAnswers } from '../offline/stored_answers'
import { documentKeys } from '../offline/workout_document_dao'
import { readAssignmentDetails } from './workout_assignment_dto'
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

  async filter(accountId: string, ids: readonly string[]): Promise<ReadonlySet<string>> {
    const keys = JSON.stringify(ids.map(documentKeys.assignment))
    return new Set(
      await this.list(`${isPrepared} AND document_key IN (SELECT value FROM json_each(?2))`, [
        accountId,
        keys,
      ]),
    )
  }

  /** Something was paid. What was stored before tells of no sessions, or that they may not be trained. */
  async prepareOthers(accountId: string): Promise<void> {
    for (const id of await this.list(`NOT ${isPrepared}`, [accountId])) {
      const read = () =>
        this.answers.find([documentKeys.assignment(id)], () => this.remote.get(id), readAssignmentDetails)
      await this.guard.runBoundary(async () => {
        await AccountContext.run(accountId, read)
      }, 'PreparedAssignments.prepareOthers')
    }
  }

  private async list(condition: string, values: string[]): Promise<string[]> {
    const rows = await this.database.all<{ id: string }>(
      `SELECT substr(document_key,${prefix.length + 1}) AS id FROM workout_local_documents
       WHERE ${ofAccount} AND ${condition}`,
      values,
    )
    return rows.map(({ id }) => id)
  }
}
