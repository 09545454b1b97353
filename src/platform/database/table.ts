import type { ColumnType } from 'kysely'
import type { Schema } from './connection'
import type { TextLimits } from './text_limits'

/** What a table is made of; its columns as a program sees them stand in `Columns`. */
export interface Table<Columns> {
  /** One statement each: the table, then its indexes and triggers. */
  readonly create: readonly string[]
  /** Checked before each typed insert and update. */
  readonly limits?: TextLimits<Columns>
  /** For `Database.watchRows`. */
  readonly hasFollowedRows?: boolean
}

/** All tables by name, in the order in which they are created. */
export type Tables<Names> = { readonly [Name in keyof Names]: Table<Names[Name]> }

/** A truth value: written as true or false, read as 1 or 0. */
export type Flag = ColumnType<0 | 1, boolean | 0 | 1, boolean | 0 | 1>
export type FlagWithDefault = ColumnType<0 | 1, boolean | 0 | 1 | undefined, boolean | 0 | 1>

export function schemaOf<Names>(version: number, tables: Tables<Names>): Schema {
  const all = Object.entries<Table<unknown>>(tables)
  return {
    version,
    statements: all.flatMap(([, { create }]) => create),
    followedTables: all.filter(([, { hasFollowedRows }]) => hasFollowedRows).map(([name]) => name),
  }
}
