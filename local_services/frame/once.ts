import { Refusal } from './refusal.ts'
import type { State } from './state.ts'

interface Repeatable {
  state: State
  userId: string
  /** The key that the client sends again when it repeats its request. */
  key: string
  request: unknown
  /** The code for another request under a used key. */
  conflict?: string
}

/** Acts once for each key: a repeated request gets the first answer again. */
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
