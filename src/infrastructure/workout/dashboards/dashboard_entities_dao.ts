import { anyText, boolean, object, parseJson, text } from '@/core/json/json_reader'
import type { CountedEntity } from '@/domain/workout/dashboards/dashboard_change'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { documentKeys } from '../offline/workout_document_dao'

const readEntity = object<CountedEntity>((field) => ({
  id: field('id', anyText, ''),
  categoryId: field('categoryId', text, null),
  groupId: field('groupId', text, null),
  status: field('status', text, null),
  isArchived: field('isArchived', boolean, null),
  coachId: field('coachId', text, null),
  athleteId: field('athleteId', text, null),
  orderProjection: field('orderProjection', text, null),
  awaitingOrderOutcome: field('awaitingOrderOutcome', boolean, null),
}))

/**
 * Stores details of programs, assignments and orders, to find the dashboards that a change affects. Kept until the
 * account signs out.
 */
export class DashboardEntitiesDao {
  constructor(private readonly database: AppDatabase) {}

  async find(accountId: string, ids: readonly string[]): Promise<Map<string, CountedEntity>> {
    const rows = await this.database.all<{ value: string }>(
      `SELECT value FROM workout_local_documents
       WHERE account_id=? AND document_key IN (SELECT value FROM json_each(?))`,
      [accountId, JSON.stringify(ids.map(documentKeys.dashboardEntity))],
    )
    const entities = rows.map(({ value }) => parseJson(value, readEntity, 'Counted entity'))
    return new Map(entities.map((entity) => [entity.id, entity]))
  }

  /** Adds the new details to the stored ones. */
  async remember(accountId: string, entities: readonly CountedEntity[]): Promise<void> {
    if (entities.length === 0) return
    const documents = entities.map((entity) => ({ key: documentKeys.dashboardEntity(entity.id), entity }))
    await this.database.run(
      `INSERT INTO workout_local_documents (account_id,document_key,value)
       SELECT ?1,value->>'$.key',value->'$.entity' FROM json_each(?2) WHERE true
       ON CONFLICT DO UPDATE SET value=json_patch(value,excluded.value)`,
      [accountId, JSON.stringify(documents, withoutNulls)],
    )
  }
}

/** Leaves out unknown details, so that they do not delete the stored ones. */
const withoutNulls = (_: string, value: unknown) => value ?? undefined
