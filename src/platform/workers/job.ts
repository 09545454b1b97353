/** The functions with which a running job reaches its caller. */
export interface JobContext<Progress = never> {
  /** Reports the job's progress to the caller. */
  report(progress: Progress): void
  /** Moves buffers of the result to the caller instead of copying them. The worker cannot use them afterwards. */
  transfer(...buffers: ArrayBuffer[]): void
}

/**
 * The error classes that callers tell apart, by name. An error is copied on its way to the page and loses its class,
 * which is restored by this name.
 */
export type ErrorClasses = Readonly<Record<string, abstract new (...args: never[]) => Error>>

/**
 * A function that runs in a worker. The page and the worker both import the job; only data, such as its message and its
 * result, is sent between them.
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

/** One end of the connection between a page and its worker. */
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
