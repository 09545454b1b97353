/**
 * Many statements that belong together, run where the database is: one message there and one back, in place of two
 * for each statement. Input and output travel as copies, so they are plain data.
 */
export interface DatabaseWork<Store, Input, Output> {
  readonly name: string
  run(database: Store, input: Input): Promise<Output>
}

export function defineDatabaseWork<Store, Input, Output>(
  name: string,
  run: (database: Store, input: Input) => Promise<Output>,
): DatabaseWork<Store, Input, Output> {
  return { name, run }
}
