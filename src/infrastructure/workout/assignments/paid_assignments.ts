import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { integer, object } from '@/core/json/json_reader'
import { isPast } from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { wait } from '@/platform/promises/wait'
import type { StoredAnswers } from '../offline/stored_answers'
import { documentKeys, type WorkoutDocumentDao } from '../offline/workout_document_dao'
import type { PreparedAssignments } from './prepared_assignments'
import { readAssignmentDetails, readAssignmentPage } from './workout_assignment_dto'
import type { WorkoutAssignmentRemoteDataSource } from './workout_assignment_remote_data_source'
import { listKeys } from './workout_assignment_repository'

interface PaidServices {
  readonly remote: Pick<WorkoutAssignmentRemoteDataSource, 'list' | 'get'>
  readonly answers: Pick<StoredAnswers, 'renew'>
  readonly documents: WorkoutDocumentDao
  readonly prepared: PreparedAssignments
  /** Returns the ids of the sports in which the account trains. */
  readonly categoriesOf: (accountId: string) => readonly string[]
  /** Sends results that may have been refused because the payment was missing. */
  readonly runs: Pick<WorkoutRunRepository, 'sendAll' | 'listRecent'>
  readonly guard: Guard
}

/**
 * How many times the programs are fetched after a payment. Once is not enough, because some services learn of the
 * payment later than others.
 */
const looks = 3
/** In milliseconds, between the first and the second attempt. */
const moment = 10_000

const readLooks = object((field) => field('left', integer))

/**
 * After a payment, fetches the programs that can be trained now, so that they also work offline, even if the athlete
 * has never opened them. Also sends results that were refused before.
 */
export class PaidAssignments {
  constructor(private readonly services: PaidServices) {}

  /** Called when the account has paid something. */
  async prepare(accountId: string): Promise<void> {
    await this.services.documents.save(accountId, documentKeys.paid, { left: looks })
    await this.goOn(accountId)
    await wait(moment)
    await this.goOn(accountId)
  }

  /** Makes the next attempt, if any are left. Also called at each start: there may have been no network before. */
  async goOn(accountId: string): Promise<void> {
    const { documents, categoriesOf, runs, guard } = this.services
    const wanted = await documents.get(accountId, documentKeys.paid)
    if (!wanted) return
    const left = readLooks(wanted) - 1
    const look = async () => {
      await runs.sendAll()
      for (const categoryId of categoriesOf(accountId)) await this.fetch(accountId, categoryId)
    }
    const looked = await AccountContext.run(accountId, () =>
      guard.runAsync(look, { context: 'PaidAssignments.fetch' }),
    )
    if (!looked.ok) return
    if (left > 0) await documents.save(accountId, documentKeys.paid, { left })
    else await documents.delete(accountId, documentKeys.paid)
  }

  private async fetch(accountId: string, categoryId: string, cursor: string | null = null): Promise<void> {
    const { remote, answers, prepared, runs, guard } = this.services
    const ofAthlete = { categoryId, athleteId: accountId, status: null, excludeSelfAssigned: false }
    const filter = { ...ofAthlete, includeArchived: false, includeHistory: false }
    const { items, next } = await answers.renew([
      listKeys(filter, cursor, accountId),
      () => remote.list(filter, cursor),
      readAssignmentPage,
    ])
    const paid = items.filter(({ status }) => status !== 'pendingPayment' && !isPast(status))
    const ready = await prepared.find(accountId, paid)
    for (const { id } of paid.filter((one) => !ready.has(one.id))) {
      // An assignment that cannot be read must not keep the others from being fetched.
      await guard.runBoundary(async () => {
        await answers.renew([[documentKeys.assignment(id)], () => remote.get(id), readAssignmentDetails])
        // Stores the recent runs as well, because the assignment's page needs them to show which sessions are done,
        // even offline.
        await runs.listRecent(id)
      }, 'PaidAssignments.fetchOne')
    }
    if (next !== null) await this.fetch(accountId, categoryId, next)
  }
}
