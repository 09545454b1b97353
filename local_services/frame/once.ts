import { Refusal } from './refusal.ts'
import type { State } from './state.ts'

interface Repeatable {
  state: State
  userId: string
  /** The idempotency key: clients send the same one when they repeat a request. */
  key: string
  request: unknown
  /** The error code if a key comes again with a different request. */
  conflict?: string
}

/** Makes a request idempotent: calls `act` once for each key, and returns the same answer if the key comes again. */
export function once<T>(
  { state, userId, key, request, conflict = 'errors.conflict' }: Repeatable,
  act: () => T,
): T {
  const answers = state.table<{ request: string; answer: T }>('answered_keys')
  const name = `${userId}/${key}`
  const asked = JSON.stringify(request)
  const known = answers.get(name)
  if (known && known.request !== asked) throw new Refusal(conflict, 409)
  const answer = known ? known.answer : act()
  answers.set(name, { request: asked, answer })
  return answer
}
