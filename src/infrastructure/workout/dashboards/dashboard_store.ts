import { type Observable, Subject } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { Guard } from '@/core/errors/guard'
import {
  boolean,
  filledText,
  integer,
  type JsonRecord,
  object,
  objectInEitherCase,
  orNull,
  record,
} from '@/core/json/json_reader'
import { type DashboardChange, rolesOf } from '@/domain/workout/dashboards/dashboard_change'
import type { DashboardScope } from '@/domain/workout/dashboards/dashboard_snapshot'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { documentKeys, WorkoutDocumentDao } from '../offline/workout_document_dao'

interface StoredNumbers {
  /** Raised by each change. Numbers that were requested before the change are too old to be stored. */
  readonly generation: number
  readonly dirty: boolean
  readonly snapshot: JsonRecord | null
}

const nothing: StoredNumbers = { generation: 0, dirty: true, snapshot: null }

const readNumbers = object<StoredNumbers>((field) => ({
  generation: field('generation', integer),
  dirty: field('dirty', boolean),
  snapshot: field('snapshot', orNull(record), null),
}))

const readPeople = objectInEitherCase((field) => ({
  categoryId: field('categoryId', filledText, null),
  coachId: field('coachId', filledText, null),
  athleteId: field('athleteId', filledText, null),
}))

/** Stores the last numbers of all dashboards, and whether they may be outdated. */
export class DashboardStore {
  private readonly told = new Subject<DashboardChange>()
  private readonly documents: WorkoutDocumentDao
  readonly changes: Observable<DashboardChange> = this.told.asObservable()

  constructor(
    private readonly database: AppDatabase,
    private readonly accounts: Pick<AuthStateManager, 'captureSession'>,
    private readonly guard: Pick<Guard, 'capture' | 'runBoundary'>,
  ) {
    this.documents = new WorkoutDocumentDao(database)
  }

  /** Damaged numbers count as missing, until the next ones replace them. */
  async get({ accountId, role, categoryId }: DashboardScope): Promise<StoredNumbers> {
    try {
      const document = await this.documents.get(accountId, documentKeys.dashboard(role, categoryId))
      return document ? readNumbers(document) : nothing
    } catch (error) {
      this.guard.capture(error, 'DashboardStore.get')
      return nothing
    }
  }

  /** Returns false, and stores nothing, if the numbers are too old or not wanted any more. */
  save(
    scope: DashboardScope,
    { generation, snapshot }: Pick<StoredNumbers, 'generation' | 'snapshot'>,
    isWanted: () => boolean,
  ): Promise<boolean> {
    const { accountId, role, categoryId } = scope
    return this.database.transaction(async () => {
      const stored = await this.get(scope)
      if (stored.generation !== generation || !isWanted()) return false
      const document = { generation, dirty: false, snapshot }
      await this.documents.save(accountId, documentKeys.dashboard(role, categoryId), document)
      return true
    })
  }

  /** Deletes the numbers, because the account may not see them any more. */
  forget({ accountId, role, categoryId }: DashboardScope): Promise<void> {
    return this.age(accountId, documentKeys.dashboard(role, categoryId), ",'$.snapshot',null")
  }

  /** Marks numbers as outdated, because they may have changed. They stay until new ones replace them. Never throws. */
  async invalidate(change: DashboardChange): Promise<void> {
    const { accountId, categoryId, roles } = change
    if (!this.accounts.captureSession(accountId)) return
    const keys = roles.map((role) => documentKeys.dashboard(role, categoryId ?? ''))
    // Begins before the change is announced, so that whoever reads the numbers then finds them outdated.
    const aged = this.guard.runBoundary(async () => {
      await Promise.all(keys.map((key) => this.age(accountId, key)))
    }, 'DashboardStore.invalidate')
    this.told.next(change)
    await aged
  }

  /** Called when the service has accepted the result of a run, from the athlete or from the coach. */
  async invalidateAfterRun(accountId: string, assignmentId: string): Promise<void> {
    await this.guard.runBoundary(async () => {
      const assignment = await this.documents.get(accountId, documentKeys.assignment(assignmentId))
      const { categoryId, coachId, athleteId } = readPeople(assignment ?? {})
      await this.invalidate({ accountId, categoryId, roles: rolesOf(accountId, { coachId, athleteId }) })
    }, 'DashboardStore.invalidateAfterRun')
  }

  /** Called when the account has signed out. */
  async forgetAccount(accountId: string): Promise<void> {
    await this.documents.deleteAll(accountId, documentKeys.dashboards)
    await this.documents.deleteAll(accountId, documentKeys.dashboardEntity(''))
  }

  /** Marks all numbers as outdated whose keys begin with `key`. `also`: further arguments for `json_set`. */
  private async age(accountId: string, key: string, also = ''): Promise<void> {
    await this.database.run(
      `UPDATE workout_local_documents
       SET value=json_set(value,'$.generation',json_extract(value,'$.generation')+1,'$.dirty',json('true')${also})
       WHERE account_id=?1 AND document_key BETWEEN ?2 AND ?2||'~' AND json_valid(value)`,
      [accountId, key],
    )
  }
}
