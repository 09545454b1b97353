import './install'
import { presentContext, runIn } from './context'

/**
 * A value that follows asynchronous work: every await, timer and stream started inside `run` reads it. Callbacks that
 * something else calls read what holds there, mostly nothing: those of events, `navigator.locks`, a codec, a
 * `ResizeObserver`, `toBlob`, asynchronous functions of packages. Pass them through `wrap`.
 */
export class AsyncVariable<T> {
  private readonly key: symbol

  constructor(name: string) {
    this.key = Symbol(name)
  }

  run<R>(value: T, body: () => R): R {
    return runIn({ ...presentContext(), [this.key]: value }, body)
  }

  get(): T | undefined {
    return presentContext()?.[this.key] as T | undefined
  }

  /** Runs the body as if outside of every `run`: for what lives longer than the work that happens to begin it. */
  static outside<R>(body: () => R): R {
    return runIn(undefined, body)
  }

  /** The callback, bound to the context in which `wrap` is called; all variables come along. */
  static wrap<A extends unknown[], R>(callback: (...args: A) => R): (...args: A) => R {
    const context = presentContext()
    return (...args) => runIn(context, () => callback(...args))
  }
}
