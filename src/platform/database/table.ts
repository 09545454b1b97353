import type { Schema } from './connection'
import type { TextLimits } from './text_limits'

/** The definition of a table; `Columns` is the type of its columns. */
export interface Table<Columns> {
  /** One statement each: the table, then its indexes and triggers. */
  readonly create: readonly string[]
  /** Checked by all methods of `Database` that insert or update a row, but not by `run`. */
  readonly limits?: TextLimits<Columns>
  /** Whether commits report the ids of changed rows, which `Database.watchRows` needs. */
  readonly hasFollowedRows?: boolean
}

/** All tables by name, in the order in which they are created. */
export type Tables<Names> = { readonly [Name in keyof Names]: Table<Names[Name]> }

/** Marks a column that the table fills in when a new row leaves it out. */
export interface Filled<T> {
  readonly filled: T
}

/** A boolean column: read as 1 or 0, also written as true or false. */
export type Flag = 0 | 1

/** A row as it is read. */
export type Row<Columns> = { [Name in keyof Columns]: Read<Columns[Name]> }

/** A row to insert: columns that can be null or that the table fills in may be left out. */
export type NewRow<Columns> = {
  [Name in keyof Columns as IsOptional<Columns[Name]> extends true ? never : Name]: Written<Columns[Name]>
} & {
  [Name in keyof Columns as IsOptional<Columns[Name]> extends true ? Name : never]?: Written<Columns[Name]>
}

/** Columns to change: one that is left out or undefined stays as it is, null clears it. */
export type RowChanges<Columns> = { [Name in keyof Columns]?: Written<Columns[Name]> }

type Read<Column> = Column extends Filled<infer T> ? T : Column
type Written<Column> = Read<Column> extends Flag ? Flag | boolean : Read<Column>
type IsOptional<Column> = [Column] extends [Filled<unknown>] ? true : null extends Column ? true : false

export function schemaOf<Names>(version: number, tables: Tables<Names>): Schema {
  const all = Object.entries<Table<unknown>>(tables)
  return {
    version,
    statements: all.flatMap(([, { create }]) => create),
    followedTables: all.filter(([, { hasFollowedRows }]) => hasFollowedRows).map(([name]) => name),
  }
}
