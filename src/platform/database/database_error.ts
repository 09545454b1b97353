export type DatabaseFault =
  /** The browser lacks synchronous access to private files in workers, which SQLite needs. */
  | 'unsupported'
  /** Another window has the file open. It may be one that is just closing. */
  | 'in_use'
  | 'no_space'
  /** The file is damaged, or was made for another version of the schema or a newer one of SQLite. */
  | 'unreadable'
  /** A row to write holds a text that is too short or too long. */
  | 'invalid_data'
  /** A UNIQUE, NOT NULL, CHECK or other constraint of the schema refused the write. */
  | 'constraint'
  /** A transaction waited too long for something other than its own statements. */
  | 'stalled'
  | 'failed'

export class DatabaseError extends Error {
  override readonly name = 'DatabaseError'

  constructor(
    readonly reason: DatabaseFault,
    message: string,
  ) {
    super(message)
  }
}
