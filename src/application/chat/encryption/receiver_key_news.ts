import type { SecureTimeService } from '@/application/device/secure_time_service'
import { SingleFlight } from '@/application/keys/single_flight'
import type { GetUserStatesUseCase } from '@/application/presence/get_user_states_use_case'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { wait } from '@/platform/promises/wait'
import { within } from '@/platform/promises/within'
import { isForWriter } from './message_keys'

/** A message waits no longer for news of its receiver's key. */
const patience = 2_000
/** Before the service is asked again that is busy or out of reach. */
const pause = 700
/** A service that takes longer to answer is not waited for again during the next minute. */
const slow = 1_000
const minute = 60_000

/**
 * Has the service say whether people have another key by now, whenever a message is about to leave for them. Its answer
 * counts as all others do, however late it comes: what leaves afterwards is sealed for that key.
 */
export class ReceiverKeyNews {
  private readonly questions = new SingleFlight<boolean>()
  /** By account and receiver: until then the key that is known here counts, and questions run beside. */
  private readonly trustedUntil = new Map<string, number>()

  constructor(
    private readonly states: Pick<GetUserStatesUseCase, 'call'>,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {}

  /** Resolves when there is nothing left to wait for. */
  async ask({ userAccountId, receiverId, payload }: PrivateMessage): Promise<void> {
    // Its receiver's newest key has yet to be fetched.
    if (isForWriter(payload)) return
    const name = `${userAccountId} ${receiverId}`
    const question = this.questions.run(name, () => this.isAnsweredQuickly(userAccountId, receiverId))
    if (this.time.now() < (this.trustedUntil.get(name) ?? 0)) return
    const isQuick = await within(patience, question).catch(() => false)
    if (!isQuick) this.trustedUntil.set(name, this.time.now() + minute)
  }

  private async isAnsweredQuickly(accountId: string, receiverId: string): Promise<boolean> {
    const lastTry = this.time.now() + patience - pause
    for (;;) {
      const askedAt = this.time.now()
      const states = await this.states.call(accountId, [receiverId])
      const now = this.time.now()
      if (states.ok) return now - askedAt < slow
      if (now > lastTry) return false
      await wait(pause)
    }
  }
}
