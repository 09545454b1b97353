/** Returns the given items and all that they import, directly or indirectly. */
export function withImports<T>(first: Iterable<T>, importsOf: (one: T) => Iterable<T>): Set<T> {
  const found = new Set(first)
  // The loop also visits items that are added to the set while it runs.
  for (const one of found) for (const imported of importsOf(one)) found.add(imported)
  return found
}
