/**
 * A function with many statements that runs in the database's worker. It takes one message to the worker and one back,
 * instead of two for each statement. Its input and output are copied between threads, so they have to be plain data.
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
