import { AsyncVariable } from '@/platform/async_context/async_variable'

// biome-ignore lint/suspicious/noExplicitAny: a constructor is only a key here, whatever it takes
export type Key<T> = abstract new (...args: any[]) => T

/** Returns the one object that is registered for a class. */
export type Lookup = <T>(key: Key<T>, name?: string) => T

type Keys<Objects extends unknown[]> = { [Index in keyof Objects]: Key<Objects[Index]> }

interface Entry {
  create: (get: Lookup) => unknown
  made?: { value: unknown }
}

/**
 * Holds objects by their (abstract) class and, where one class has several, a name. Each object is created when it is
 * first requested, so they can be registered in any order.
 */
export class ServiceLocator {
  private readonly entries = new Map<unknown, Map<string, Entry>>()

  /** Registers an object that exists already. */
  set<T>(key: Key<T>, value: T, name = ''): void {
    this.register(key, name, { create: () => value, made: { value } })
  }

  /** Registers a function that makes the object. If `create` throws, the next request calls it again. */
  add<T>(key: Key<T>, create: (get: Lookup) => T, name = ''): void {
    this.register(key, name, { create })
  }

  /** Registers a class whose constructor takes registered objects only: `addClass(PhoneBook, Database, Clock)`. */
  addClass<T, Needed extends unknown[]>(type: new (...needed: Needed) => T, ...needed: Keys<Needed>): void {
    // `map` loses the types, but the signature has checked them already.
    this.register(type, '', { create: (get) => new type(...(needed.map((key) => get(key)) as Needed)) })
  }

  readonly get: Lookup = <T>(key: Key<T>, name = ''): T => {
    const entry = this.entries.get(key)?.get(name)
    if (!entry) throw new Error(`${describe(key, name)} is not registered.`)
    // Runs outside of the current account's context. Otherwise the object's subscriptions and timers would always work
    // for the account that first needed it.
    entry.made ??= { value: AsyncVariable.outside(() => entry.create(this.get)) }
    return entry.made.value as T
  }

  /** Creates every registered object, so that a test finds missing registrations. */
  resolveAll(): void {
    for (const [key, names] of this.entries)
      for (const name of names.keys()) this.get(key as Key<unknown>, name)
  }

  private register(key: Key<unknown>, name: string, entry: Entry): void {
    const names = this.entries.get(key) ?? new Map<string, Entry>()
    if (names.has(name)) throw new Error(`${describe(key, name)} is registered already.`)
    this.entries.set(key, names.set(name, entry))
  }
}

function describe(key: Key<unknown>, name: string): string {
  return name ? `${key.name} "${name}"` : key.name
}
