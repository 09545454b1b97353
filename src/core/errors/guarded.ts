import type { Guard } from './guard'
import type { Result } from './result'

/** The same operations, answering failures where the object itself throws. */
export type Guarded<T> = {
  [Name in keyof T]: T[Name] extends (...values: infer Values) => Promise<infer Answer>
    ? (...values: Values) => Promise<Result<Answer>>
    : never
}

/** A repository whose every operation is one call of `source`; errors are reported under `name` and the operation's. */
export function guarded<T extends object>(name: string, source: T, guard: Guard): Guarded<T> {
  const members: object = source
  const names = [members, Object.getPrototypeOf(members)].flatMap(Object.getOwnPropertyNames)
  const operations = names.map((operation) => [
    operation,
    (...values: unknown[]) =>
      guard.runAsync(async () => Reflect.get(members, operation).apply(members, values), {
        context: `${name}.${operation}`,
      }),
  ])
  // Built from the very members that the type is made of.
  return Object.fromEntries(operations) as Guarded<T>
}
