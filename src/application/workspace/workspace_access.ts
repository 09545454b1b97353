import { ForbiddenFailure, NetworkFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { wait } from '@/platform/promises/wait'
import { within } from '@/platform/promises/within'

interface AccessedRead<T> {
  /** Asks a service of the sport. */
  read: () => Promise<Result<T>>
  /** Whether the account has a running membership for it, so that a refusal can only be a matter of time. */
  hasActiveMembership: () => boolean | Promise<boolean>
  /** The wait begins. */
  onProvisioning?: () => void
}

/** In milliseconds, before each further try. */
const pauses = [2000, 4000, 8000]
const longestWait = 30_000

/** A sport opens some seconds after its membership was bought. Until then its services refuse, and are asked again. */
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
    // Nothing else is thrown: repositories answer results.
    isOver = true
    return isProvisioning ? notYet() : failed(NetworkFailure.fromCode('connection_timeout'))
  }
}

const isRefusal = (answer: Result<unknown>): boolean =>
  !answer.ok && answer.failure instanceof ForbiddenFailure
