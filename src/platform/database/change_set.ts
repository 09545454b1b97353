import type { Changes } from './connection'

/**
 * What a transaction or a single statement has changed: the tables, and the ids of rows in tables with
 * `hasFollowedRows`.
 */
export class ChangeSet {
  readonly tables = new Set<string>()
  readonly rows = new Map<string, Set<number>>()

  constructor(changes?: Changes) {
    if (changes) this.add(changes)
  }

  add({ changedTables, changedRows = new Map() }: Changes): void {
    for (const table of changedTables) this.tables.add(table)
    for (const [table, ids] of changedRows) {
      this.rows.set(table, new Set([...(this.rows.get(table) ?? []), ...ids]))
    }
  }

  toChanges(): Changes {
    return {
      changedTables: [...this.tables],
      changedRows: new Map([...this.rows].map(([table, ids]) => [table, [...ids]])),
    }
  }
}
