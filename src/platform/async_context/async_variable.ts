import './install'
import { presentContext, runIn } from './context'

/**
 * A value that follows asynchronous work: code inside `run` reads it, also after an await, in timers and in streams
 * that started there. Other callbacks lose it and mostly read `undefined`: those of events, `navigator.locks`, codecs,
 * `ResizeObserver`, `toBlob` and asynchronous functions of packages. Pass them through `wrap`.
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

  /** Runs the body without the values of any `run`: for services and timers that outlive the work that starts them. */
  static outside<R>(body: () => R): R {
    return runIn(undefined, body)
  }

  /** Binds a callback to the current context: whenever it runs, it reads the values that all variables have now. */
  static wrap<A extends unknown[], R>(callback: (...args: A) => R): (...args: A) => R {
    const context = presentContext()
    return (...args) => runIn(context, () => callback(...args))
  }
}
