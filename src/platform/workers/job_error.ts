import { BackgroundWorkerException } from './background_worker_exception'
import type { ErrorClasses, ErrorDetails } from './job'

export function describeError(error: unknown, classes: ErrorClasses): ErrorDetails {
  if (!(error instanceof Error)) return {}
  const known = Object.entries(withOwn(classes)).find(([, type]) => error.constructor === type)
  return { className: known?.[0], fields: { ...error } }
}

/** Gives the copy of an error its class and fields back. */
export function restoreError(
  error: unknown,
  { className, fields }: ErrorDetails,
  classes: ErrorClasses,
): unknown {
  if (!(error instanceof Error)) return error
  const type = className === undefined ? undefined : withOwn(classes)[className]
  if (type) Object.setPrototypeOf(error, type.prototype)
  return Object.assign(error, fields)
}

function withOwn(classes: ErrorClasses): ErrorClasses {
  return { ...classes, BackgroundWorkerException }
}
