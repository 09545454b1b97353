import { errorName } from '@/core/errors/error_classifier'

const maxMessageLength = 2000

export function describeError(error: unknown): {
  exceptionType: string
  message: string
  stackTrace: string
} {
  const exceptionType = errorName(error)
  // A parser quotes the text that it could not read, which may be a user's message or a key.
  const message = error instanceof SyntaxError ? exceptionType : String(error).trim()
  return {
    exceptionType,
    message: message.length > maxMessageLength ? `${message.slice(0, maxMessageLength)}…` : message,
    stackTrace: framesOf(error),
  }
}

/** Returns only the stack frames, without the message that the browser puts before them. */
function framesOf(error: unknown): string {
  if (!(error instanceof Error) || !error.stack) return ''
  return /(\n\s+at .*)+$/.exec(error.stack.replace(error.message, ''))?.[0].trim() ?? ''
}
