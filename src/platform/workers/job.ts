/** What a running job can do besides working. */
export interface JobContext<Progress = never> {
  /** Tells the caller how far it is. */
  report(progress: Progress): void
  /** Moves buffers of the result to the caller instead of copying them; they are gone here afterwards. */
  transfer(...buffers: ArrayBuffer[]): void
}

/** The classes of errors that callers tell apart, by their literal names: a copy of an error has lost its own. */
export type ErrorClasses = Readonly<Record<string, abstract new (...args: never[]) => Error>>

/**
 * A piece of work that runs in a worker. The page and the worker both know it; only its name, its message and
 * its result travel, as copies.
 */
export interface Job<Message, Result, Progress = never> {
  readonly name: string
  readonly errors: ErrorClasses
  run(message: Message, context: JobContext<Progress>): Result | Promise<Result>
}

export function defineJob<Message, Result, Progress = never>(
  name: string,
  run: (message: Message, context: JobContext<Progress>) => Result | Promise<Result>,
  errors: ErrorClasses = {},
): Job<Message, Result, Progress> {
  return { name, run, errors }
}

/** One end of the line between a page and its worker. */
export interface JobPort {
  postMessage(message: unknown, options?: { transfer?: Transferable[] }): void
  addEventListener(type: 'message', listener: (event: MessageEvent) => void): void
}

export interface JobRequest {
  readonly id: number
  readonly job: string
  readonly message: unknown
}

export type JobAnswer =
  | { readonly id: number; readonly kind: 'progress'; readonly progress: unknown }
  | { readonly id: number; readonly kind: 'result'; readonly result: unknown }
  | { readonly id: number; readonly kind: 'error'; readonly error: unknown; readonly details: ErrorDetails }

/** What the copy of an error lacks: its class, by name, and its fields. */
export interface ErrorDetails {
  readonly className?: string
  readonly fields?: object
}
