import type { Guard } from './guard'
import type { Result } from './result'

/** The same asynchronous methods as those of `T`, but they return a failure instead of throwing. */
export type Guarded<T> = {
  [Name in keyof T]: T[Name] extends (...values: infer Values) => Promise<infer Answer>
    ? (...values: Values) => Promise<Result<Answer>>
    : never
}

/**
 * Makes a repository whose every operation is one call of `source`. It has the methods of `source`'s class, but not
 * functions that are stored in fields. Errors are reported under `name` and the name of the operation.
 */
export function guarded<T extends object>(name: string, source: T, guard: Guard): Guarded<T> {
  const members: object = source
  const operations = Object.getOwnPropertyNames(Object.getPrototypeOf(members)).map((operation) => [
    operation,
    (...values: unknown[]) =>
      guard.runAsync(async () => Reflect.get(members, operation).apply(members, values), {
        context: `${name}.${operation}`,
      }),
  ])
  // The cast is safe, because the object has one function for each method of `source`.
  return Object.fromEntries(operations) as Guarded<T>
}
