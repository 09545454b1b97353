import type { SqlValue } from '@/platform/database/connection'
import { MemoryConnection } from '@/platform/database/memory_connection'

/** Records SQLite's query plan for each statement. */
export class PlanningConnection extends MemoryConnection {
  readonly steps = new Set<string>()

  override async execute(sql: string, values: readonly SqlValue[], transaction?: number) {
    if (sql !== 'COMMIT') {
      const plan = await super.execute(`EXPLAIN QUERY PLAN ${sql}`, values, transaction)
      for (const step of plan.values) {
        if (typeof step === 'string') this.steps.add(step)
      }
    }
    return super.execute(sql, values, transaction)
  }
}
