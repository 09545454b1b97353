import { SocketPushException } from '@/application/socket/socket_push_exception'
import type { SocketConnectionState } from '@/application/socket/user_socket_connection'
import { anyText, orNull, record } from '@/core/json/json_reader'

const longestRetryDelay = 60_000

/** Returns the connection's state after a refused join. Only whole words count, because an id may contain "403". */
export function stateAfterRefusal(response: unknown): SocketConnectionState {
  const { reason, status, code } = orNull(record)(response) ?? {}
  const words = [reason, status, code].flatMap((value) =>
    String(value)
      .toLowerCase()
      .split(/[^a-z0-9]+/),
  )
  if (words.includes('403') || words.includes('forbidden')) return 'forbidden'
  if (words.includes('401') || words.includes('unauthorized')) return 'unauthorized'
  return 'error'
}

/** Whether the recipient has blocked the account. The service accepts such a message, but does not deliver it. */
export function isBlocked(response: unknown): boolean {
  return orNull(record)(response)?.blocked === true
}

export function refusedPush(response: unknown): SocketPushException {
  const { reason, outcome, retryAfterMs } = orNull(record)(response) ?? {}
  return new SocketPushException(orNull(anyText)(reason) ?? 'push_failed', {
    outcomeUnknown: outcome === 'unknown',
    retryAfterMs:
      typeof retryAfterMs === 'number' && Number.isInteger(retryAfterMs)
        ? Math.min(Math.max(retryAfterMs, 0), longestRetryDelay)
        : null,
  })
}
