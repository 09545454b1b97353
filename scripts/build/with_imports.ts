/** These, and all that is there when they run. */
export function withImports<T>(first: Iterable<T>, importsOf: (one: T) => Iterable<T>): Set<T> {
  const found = new Set(first)
  // A set grows while it is gone through.
  for (const one of found) for (const imported of importsOf(one)) found.add(imported)
  return found
}
