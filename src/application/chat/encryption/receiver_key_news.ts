import type { SecureTimeService } from '@/application/device/secure_time_service'
import { SingleFlight } from '@/application/keys/single_flight'
import type { GetUserStatesUseCase } from '@/application/presence/get_user_states_use_case'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { wait } from '@/platform/promises/wait'
import { within } from '@/platform/promises/within'
import { isForWriter } from './message_keys'

/** In milliseconds: how long a message waits at most for the answer about its receiver's key. */
const patience = 2_000
/** In milliseconds, before a service that is busy or out of reach is asked again. */
const pause = 700
/** In milliseconds. If the service takes longer to answer, messages do not wait for it during the next minute. */
const slow = 1_000
const minute = 60_000

/**
 * Asks the service whether a receiver has a new key, whenever a message is about to be sent. An answer that comes too
 * late for this message still counts: the next ones are encrypted for the new key.
 */
export class ReceiverKeyNews {
  private readonly questions = new SingleFlight<boolean>()
  /** By account and receiver: until this time, the key on this device is used without waiting for an answer. */
  private readonly trustedUntil = new Map<string, number>()

  constructor(
    private readonly states: Pick<GetUserStatesUseCase, 'call'>,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {}

  /** Resolves when the message need not wait any longer. */
  async ask({ userAccountId, receiverId, payload }: PrivateMessage): Promise<void> {
    // The receiver's key was missing when the message was written, so the newest one will be fetched anyway.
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
