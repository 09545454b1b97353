import { AsyncVariable } from '@/platform/async_context/async_variable'

// biome-ignore lint/suspicious/noExplicitAny: a constructor is only a key here, whatever it takes
export type Key<T> = abstract new (...args: any[]) => T

interface Entry {
  create: () => unknown
  made?: { value: unknown }
}

/** Objects by their (abstract) class and, where one class has several, a name. */
export class ServiceLocator {
  private readonly entries = new Map<unknown, Map<string, Entry>>()

  /** An object that exists already. */
  registerSingleton<T>(key: Key<T>, value: T, name = ''): void {
    this.add(key, name, { create: () => value, made: { value } })
  }

  /** Made at the first request; a factory that throws keeps nothing, and the next request tries again. */
  registerLazySingleton<T>(key: Key<T>, create: () => T, name = ''): void {
    this.add(key, name, { create })
  }

  get<T>(key: Key<T>, name = ''): T {
    const entry = this.entries.get(key)?.get(name)
    if (!entry) throw new Error(`${describe(key, name)} is not registered.`)
    // An object that listens or waits for as long as it lives must not do so for the account that first needed it.
    entry.made ??= { value: AsyncVariable.outside(entry.create) }
    return entry.made.value as T
  }

  /** Makes every registered object once; a test finds a missing registration with it. */
  resolveAll(): void {
    for (const [key, names] of this.entries)
      for (const name of names.keys()) this.get(key as Key<unknown>, name)
  }

  private add(key: Key<unknown>, name: string, entry: Entry): void {
    const names = this.entries.get(key) ?? new Map<string, Entry>()
    if (names.has(name)) throw new Error(`${describe(key, name)} is registered already.`)
    this.entries.set(key, names.set(name, entry))
  }
}

function describe(key: Key<unknown>, name: string): string {
  return name ? `${key.name} "${name}"` : key.name
}
