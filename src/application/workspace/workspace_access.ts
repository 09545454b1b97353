import { ForbiddenFailure, NetworkFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { wait } from '@/platform/promises/wait'
import { within } from '@/platform/promises/within'

interface AccessedRead<T> {
  /** Makes a request to a service that needs a membership in the sport. */
  read: () => Promise<Result<T>>
  /** Whether the account has an active membership in the sport. If so, a refusal can only be temporary. */
  hasActiveMembership: () => boolean | Promise<boolean>
  /** Called when the first request was refused, and the retries begin. */
  onProvisioning?: () => void
}

/** In milliseconds: the pause before each retry. */
const pauses = [2000, 4000, 8000]
const longestWait = 30_000

/** Repeats a refused request of an active member: the services give access only some seconds after the purchase. */
export async function readWithWorkspaceAccessRetry<T>({
  read,
  hasActiveMembership,
  onProvisioning,
}: AccessedRead<T>): Promise<Result<T>> {
  let isProvisioning = false
  let isOver = false
  const notYet = () => failed(new ForbiddenFailure('label.workspace_access_provisioning'))
  const work = async (): Promise<Result<T>> => {
    const first = await read()
    if (!isRefusal(first) || !(await hasActiveMembership())) return first
    isProvisioning = true
    if (!isOver) onProvisioning?.()
    for (const pause of pauses) {
      await wait(pause)
      if (isOver) break
      const answer = await read()
      if (!isRefusal(answer)) return answer
    }
    return notYet()
  }
  try {
    return await within(longestWait, work())
  } catch {
    // This can only be the timeout, because repositories return their failures.
    isOver = true
    return isProvisioning ? notYet() : failed(NetworkFailure.fromCode('connection_timeout'))
  }
}

const isRefusal = (answer: Result<unknown>): boolean =>
  !answer.ok && answer.failure instanceof ForbiddenFailure
