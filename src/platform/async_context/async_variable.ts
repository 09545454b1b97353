import './install'

/**
 * A value that follows asynchronous work: every await, timer, event and stream started inside `run` reads it.
 * Callbacks that something else calls lose it: a `MessagePort`, `navigator.locks`, a codec, a `ResizeObserver`,
 * `toBlob`, asynchronous functions of packages. Pass those through `wrap`.
 */
export class AsyncVariable<T> {
  private readonly key: string

  constructor(name: string) {
    this.key = `${name}#${AsyncVariable.count++}`
  }

  private static count = 0

  run<R>(value: T, body: () => R): R {
    return Zone.current.fork({ name: this.key, properties: { [this.key]: value } }).run(body)
  }

  get(): T | undefined {
    return Zone.current.get(this.key)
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
