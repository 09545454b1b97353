import { AccountWorkers, type SocketAccount } from '@/application/socket/account_workers'
import { GatedWork } from '@/application/socket/gated_work'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import type { SyncServices } from '@/application/socket/sync_services'
import { orNull } from '@/core/json/json_reader'
import type { ChatCommand } from '@/domain/chat/chats/chat_command'
import type { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import { ChatMutationAppliedEvent, ChatMutationFailedEvent } from '@/domain/chat/chats/chat_mutation_events'
import { ObsoleteWorkException, whileCurrent } from '@/platform/promises/while_current'
import type { ApplyChatChangesUseCase } from '../chats/apply_chat_changes_use_case'
import { eachByItself } from '../sending/each_by_itself'
import type { ChangeReplay } from './change_replay'
import { readToldChanges } from './models/told_changes'
import { retrying } from './retrying'

interface ChatMutationServices extends SyncServices {
  readonly commands: ChatCommandRepository
  readonly changes: ApplyChatChangesUseCase
  readonly replay: ChangeReplay
  /** A conversation was cleared: what came meanwhile was refused, and is asked for again. */
  readonly refreshInbox: (accountId: string) => void
}

/** Brings what the user has changed to the server, and what was cleared elsewhere to this device. */
export class ChatMutationSync extends AccountWorkers<AccountChanges> {
  constructor(services: ChatMutationServices) {
    super(services.accounts, (account) => new AccountChanges(account, services))
  }

  /** The account has a new command. */
  flush(accountId: string): void {
    this.of(accountId)?.sending.run()
  }

  /** Messages of these conversations were changed while this device was away. */
  replay(accountId: string, peerIds: readonly string[]): void {
    this.of(accountId)?.replay(peerIds)
  }
}

class AccountChanges {
  readonly sending: GatedWork
  private readonly replaying: GatedWork
  private readonly changed = new Set<string>()

  constructor(
    private readonly account: SocketAccount,
    private readonly services: ChatMutationServices,
  ) {
    const send = retrying(
      () => this.sendAll(),
      (delay) => this.sending.runLater(delay),
    )
    this.sending = new GatedWork(services, account, 'ChatMutationSync.send', send)
    const replay = retrying(
      () => this.replayAll(),
      (delay) => this.replaying.runLater(delay),
    )
    this.replaying = new GatedWork(services, account, 'ChatMutationSync.replay', replay)
  }

  replay(peerIds: readonly string[]): void {
    for (const peerId of peerIds) this.changed.add(peerId)
    if (peerIds.length > 0) this.replaying.run()
  }

  close(): void {
    this.sending.close()
    this.replaying.close()
  }

  /** The changes of whole conversations, then those in each. Answers whether something is left over. */
  private async replayAll(): Promise<boolean> {
    const { guard, replay } = this.services
    const run = async (peerId: string | undefined) => {
      await replay.run(() => this.replaying.isOpen, peerId)
      if (peerId !== undefined) this.changed.delete(peerId)
    }
    const scopes = [undefined, ...this.changed]
    return !(await eachByItself(scopes, run, (error) => guard.capture(error, 'ChatMutationSync.replay')))
  }

  /**
   * In their order. What the server leaves unanswered holds up its own conversation, and only that. Answers whether
   * there is such a one.
   */
  private async sendAll(): Promise<boolean> {
    const still = whileCurrent(() => this.sending.isOpen)
    const waiting = new Set<string>()
    for (;;) {
      const pending = await still(this.services.commands.pending(this.account.id))
      const commands = pending.filter(({ peerUserId }) => !waiting.has(peerUserId))
      if (commands.length === 0) return waiting.size > 0
      const changed = new Set<string>()
      for (const command of commands) {
        if (waiting.has(command.peerUserId)) continue
        if ('messageId' in command) {
          // The answer to the change before it says from where this one goes on: it is read again then.
          if (changed.has(command.messageId)) continue
          changed.add(command.messageId)
        }
        if (!(await still(this.send(command)))) waiting.add(command.peerUserId)
      }
    }
  }

  /** False when it has to be sent again. An answer settles it, whatever else that says. */
  private async send(command: ChatCommand): Promise<boolean> {
    const { commands, changes, events, guard, questions, refreshInbox, turns } = this.services
    const { requestId, peerUserId: peerId } = command
    const isClearing = command.action === 'clear' || command.action === 'deleteConversation'
    try {
      const result = await questions.ask({
        event: 'chat.mutate',
        payload: { ...command },
        repeated: ['requestId'],
        patience: isClearing ? 45_000 : 10_000,
      })
      const told = orNull(readToldChanges('chat.mutation.result', peerId))(result)
      if (told) await turns.take(() => changes.call(told))
      await commands.settle(this.account.id, requestId)
      // What it leaves out is among the changes that can be asked for.
      if (!told?.changes.length) this.replay([peerId])
      if (!isClearing) return true
      events.publish(new ChatMutationAppliedEvent(this.account.id, peerId))
      refreshInbox(this.account.id)
      return true
    } catch (error) {
      if (error instanceof ObsoleteWorkException) throw error
      const isRefused =
        error instanceof SocketPushException && !error.outcomeUnknown && !error.retryableRejection
      if (isRefused) await this.reject(command, error.reason)
      else guard.capture(error, 'ChatMutationSync.send')
      return isRefused
    }
  }

  private async reject(command: ChatCommand, reason: string): Promise<void> {
    const { commands, events, refreshInbox } = this.services
    const { requestId, peerUserId: peerId } = command
    const accountId = this.account.id
    await commands.reject(accountId, requestId, reason)
    // Elsewhere the message may have been changed, and this device has not heard of it.
    if ('messageId' in command) this.replay([peerId])
    else refreshInbox(accountId)
    events.publish(new ChatMutationFailedEvent(accountId, peerId, reason))
  }
}
