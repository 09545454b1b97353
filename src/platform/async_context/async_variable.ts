import './install'

/**
 * A value that follows asynchronous work: every await, timer, event and stream started inside `run` reads it.
 * Callbacks that something else calls lose it: `on…` properties (not `addEventListener`), a `MessagePort`,
 * `navigator.locks`, a codec, a `ResizeObserver`, `toBlob`, asynchronous functions of packages. Pass those
 * through `wrap`.
 */
export class AsyncVariable<T> {
  private readonly key: symbol

  constructor(private readonly name: string) {
    this.key = Symbol(name)
  }

  run<R>(value: T, body: () => R): R {
    const values = { ...Zone.current.get('values'), [this.key]: value }
    // From the root, not from the present zone: work that plans its own next turn would build an endless chain.
    return Zone.root.fork({ name: this.name, properties: { values } }).run(body)
  }

  get(): T | undefined {
    return Zone.current.get('values')?.[this.key]
  }

  /** Runs the body as if outside of every `run`: for what lives longer than the work that happens to begin it. */
  static outside<R>(body: () => R): R {
    return Zone.root.run(body)
  }

  /** The callback, bound to the context in which `wrap` is called; all variables come along. */
  static wrap<A extends unknown[], R>(callback: (...args: A) => R): (...args: A) => R {
    const zone = Zone.current
    return (...args) => zone.run(callback, undefined, args)
  }
}
