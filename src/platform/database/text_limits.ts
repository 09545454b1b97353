import {
  AliasNode,
  ColumnNode,
  type ColumnUpdateNode,
  InsertQueryNode,
  type OperationNode,
  ReferenceNode,
  TableNode,
  UpdateQueryNode,
  type ValueNode,
  ValuesNode,
} from 'kysely'
import { DatabaseError } from './database_error'

/** The least and the most UTF-16 units that a column's text may have. */
export type TextLimits<Table> = { readonly [Column in keyof Table]?: readonly [least: number, most: number] }

/** Refuses a typed write before it runs when one of its texts is too short or too long. */
export function checkTextLimits(
  query: OperationNode,
  limits: ReadonlyMap<string, TextLimits<Record<string, unknown>> | undefined>,
): void {
  const written = writtenValues(query)
  const limitsOfTable = written && limits.get(written.table)
  if (!limitsOfTable) return
  const wrong = new Set<string>()
  for (const [column, value] of written.values) {
    const range = limitsOfTable[column]
    if (!range || typeof value !== 'string') continue
    const [least, most] = range
    // The text itself stays out of the message: it can be a phone number or a private word.
    if (value.length < least || value.length > most)
      wrong.add(`${column} takes ${least} to ${most} characters`)
  }
  if (wrong.size > 0) {
    throw new DatabaseError('invalid_data', `Invalid data for ${written.table}: ${[...wrong].join(', ')}.`)
  }
}

function writtenValues(query: OperationNode): { table: string; values: [string, unknown][] } | undefined {
  if (InsertQueryNode.is(query) && query.into) {
    const columns = query.columns ?? []
    const rows = query.values && ValuesNode.is(query.values) ? query.values.values : []
    const inserted = rows.flatMap((row) =>
      columns.map(({ column }, i): [string, unknown] => [column.name, plainValue(row.values[i])]),
    )
    return {
      table: query.into.table.identifier.name,
      values: [...inserted, ...updatedValues(query.onConflict?.updates)],
    }
  }
  if (UpdateQueryNode.is(query) && query.table) {
    const table = AliasNode.is(query.table) ? query.table.node : query.table
    if (TableNode.is(table)) {
      return { table: table.table.identifier.name, values: updatedValues(query.updates) }
    }
  }
  return undefined
}

function updatedValues(updates: readonly ColumnUpdateNode[] = []): [string, unknown][] {
  return updates.flatMap(({ column, value }): [string, unknown][] => {
    const target = ReferenceNode.is(column) ? column.column : column
    return ColumnNode.is(target) ? [[target.column.name, plainValue(value)]] : []
  })
}

/** Values stand in the query by themselves or in a node; anything else is an expression for SQLite. */
function plainValue(value: unknown): unknown {
  return typeof value === 'object' && value !== null && 'kind' in value && value.kind === 'ValueNode'
    ? (value as ValueNode).value
    : value
}
