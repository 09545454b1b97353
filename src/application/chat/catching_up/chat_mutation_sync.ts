import { TimeoutError } from 'rxjs'
import { AccountWorkers, type SocketAccount } from '@/application/socket/account_workers'
import { GatedWork } from '@/application/socket/gated_work'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import type { SyncServices } from '@/application/socket/sync_services'
import { FormatException } from '@/core/exceptions/format_exception'
import { type JsonReader, list, object, orNull, record, text } from '@/core/json/json_reader'
import type { ChatCommand, ConversationCommand } from '@/domain/chat/chats/chat_command'
import type { ChatCommandRepository, NewestMessages } from '@/domain/chat/chats/chat_command_repository'
import { ChatMutationFailedEvent } from '@/domain/chat/chats/chat_mutation_events'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { ObsoleteWorkException, whileCurrent } from '@/platform/promises/while_current'
import { within } from '@/platform/promises/within'
import type { ApplyChatChangesUseCase } from '../chats/apply_chat_changes_use_case'
import { eachByItself } from '../sending/each_by_itself'
import type { ChangeReplay } from './change_replay'
import { readInboxPreviews } from './inbox_answers'
import { readToldChanges } from './models/told_changes'
import { RecoveryBudget } from './recovery_budget'

/** A try times out after 10 seconds, but a lost connection is noticed after up to 40: the tries must outlast that. */
const mostTries = 5
/** This many tries are made even if `longestTrying` passed while the command was queued: one timeout proves nothing. */
const fewestTries = 2
/** In milliseconds, for all tries together. Meanwhile, messages that were written after the clearing are not sent. */
const longestTrying = 60_000
const oneTry = 10_000

interface ChatMutationServices extends SyncServices {
  readonly commands: ChatCommandRepository
  readonly changes: ApplyChatChangesUseCase
  readonly replay: ChangeReplay
  /** Fetches the list of conversations again, because messages that came during a clearing were ignored. */
  readonly refreshInbox: (accountId: string) => void
}

/** Sends the user's edits, deletions and clearings to the server, and fetches those that were made elsewhere. */
export class ChatMutationSync extends AccountWorkers<AccountChanges> {
  constructor(services: ChatMutationServices) {
    super(services.accounts, (account) => new AccountChanges(account, services))
  }

  /** Sends the account's pending commands. To be called after each new one. */
  flush(accountId: string): void {
    this.of(accountId)?.sending.run()
  }

  /** Fetches the changes to messages of these conversations that this device has missed. */
  replay(accountId: string, peerIds: readonly string[]): void {
    this.of(accountId)?.replay(peerIds)
  }
}

class AccountChanges {
  readonly sending: GatedWork
  /** The work that sends the commands of a conversation, by the peer's id. */
  private readonly conversations = new Map<string, GatedWork>()
  /** Sends a few commands at a time. All at once would exceed the service's rate limit, and most would be refused. */
  private readonly fewAtOnce = new RecoveryBudget()
  /** By request id: how long a clearing has waited to know the newest messages, over all connections. */
  private readonly waited = new Map<string, number>()
  private readonly replaying: GatedWork
  private readonly changed = new Set<string>()

  constructor(
    private readonly account: SocketAccount,
    private readonly services: ChatMutationServices,
  ) {
    this.sending = new GatedWork(services, account, 'ChatMutationSync.sendAll', () => this.sendAll())
    this.replaying = new GatedWork(services, account, 'ChatMutationSync.replay', () => this.replayAll())
  }

  replay(peerIds: readonly string[]): void {
    for (const peerId of peerIds) this.changed.add(peerId)
    if (peerIds.length > 0) this.replaying.run()
  }

  close(): void {
    this.sending.close()
    for (const conversation of this.conversations.values()) conversation.close()
    this.replaying.close()
  }

  /** Replays the changes to whole conversations, then those to messages, by peer. Returns whether any are left. */
  private async replayAll(): Promise<boolean> {
    const { guard, replay } = this.services
    const run = async (peerId: string | undefined) => {
      await replay.run(() => this.replaying.isOpen, peerId)
      if (peerId !== undefined) this.changed.delete(peerId)
    }
    const scopes = [undefined, ...this.changed]
    return !(await eachByItself(scopes, run, (error) => guard.capture(error, 'ChatMutationSync.replay')))
  }

  private async sendAll(): Promise<void> {
    const pending = await this.services.commands.pending(this.account.id)
    for (const peerId of new Set(pending.map(({ peerUserId }) => peerUserId))) this.sendingOf(peerId).run()
  }

  /** Each conversation has its own queue, so that an unanswered command does not hold up other conversations. */
  private sendingOf(peerId: string): GatedWork {
    const known = this.conversations.get(peerId)
    if (known) return known
    const send = () => this.sendInOrder(peerId)
    const work = new GatedWork(this.services, this.account, 'ChatMutationSync.send', send)
    this.conversations.set(peerId, work)
    return work
  }

  /** Returns whether any commands are left to be tried again. */
  private async sendInOrder(peerId: string): Promise<boolean> {
    const still = whileCurrent(() => this.sending.isOpen)
    for (;;) {
      const pending = await still(this.services.commands.pending(this.account.id))
      const next = pending.find(({ peerUserId }) => peerUserId === peerId)
      if (!next) return false
      const since = performance.now() - (this.waited.get(next.requestId) ?? 0)
      if (!(await still(this.fewAtOnce.use('usual', () => this.send(next, since))))) return true
    }
  }

  /** Returns false if the command has to be sent again. Any answer settles it, even one that cannot be read. */
  private async send(command: ChatCommand, since: number): Promise<boolean> {
    const { commands, changes, guard, questions, refreshInbox, turns } = this.services
    const { requestId, peerUserId: peerId } = command
    const isClearing = 'scope' in command
    try {
      const result = await questions.afterPauses(async () => {
        // Checked before each attempt, because messages can come while a busy service demands a pause.
        if (isClearing && (await this.isOvertaken(command, since))) return null
        return questions.askOnce({
          event: 'chat.mutate',
          payload: { ...command },
          repeated: ['requestId'],
          patience: isClearing ? 45_000 : 10_000,
        })
      })
      if (!result) return true
      const told = orNull(readToldChanges('chat.mutation.result', peerId))(result)
      if (told) await turns.take(() => changes.call(told))
      await commands.settle(this.account.id, requestId)
      // If the answer names no changes, they are fetched with a replay.
      if (!told?.changes.length) this.replay([peerId])
      if (isClearing) refreshInbox(this.account.id)
      return true
    } catch (error) {
      if (error instanceof ObsoleteWorkException) throw error
      const isRefused = error instanceof SocketPushException && isRefusal(error)
      if (isRefused) await this.reject(command, error.reason)
      else guard.capture(error, 'ChatMutationSync.send')
      return isRefused
    }
  }

  /**
   * Returns true if the clearing must not be sent: it is done already, or has to wait for the user's decision, because
   * the server would (or might) also clear messages that were written since.
   */
  private async isOvertaken(command: ConversationCommand, since: number): Promise<boolean> {
    const { commands, refreshInbox } = this.services
    this.waited.delete(command.requestId)
    const newest = await this.newestOf(command.peerUserId, since + longestTrying).catch((error) => {
      this.waited.set(command.requestId, performance.now() - since)
      throw error
    })
    if (!(await commands.postponeOvertaken(this.account.id, command, newest))) return false
    refreshInbox(this.account.id)
    return true
  }

  /** Returns the newest messages that the server has; null if it gives no usable answer in time. */
  private async newestOf(peerId: string, until: number): Promise<NewestMessages | null> {
    for (let tries = 1; ; tries++) {
      try {
        const patience = Math.max(until - performance.now(), oneTry)
        return await within(patience, this.askForNewest(peerId))
      } catch (error) {
        if (error instanceof ObsoleteWorkException) throw error
        const mayAnswer =
          error instanceof TimeoutError || (error instanceof SocketPushException && !isRefusal(error))
        if (mayAnswer && tries < mostTries && (tries < fewestTries || performance.now() < until)) continue
        this.services.guard.capture(error, 'ChatMutationSync.newestOf')
        return null
      }
    }
  }

  private async askForNewest(peerId: string): Promise<NewestMessages> {
    const { questions, replay } = this.services
    // The conversation may have been cleared already: by this command, if its answer was lost, or by another device.
    await replay.run(() => this.sending.isOpen)
    const answer = await questions.ask({
      event: 'inbox.reconcile.request',
      payload: { requestId: crypto.randomUUID(), operation: 'previews', peers: [peerId] },
      repeated: ['requestId', 'operation'],
      patience: oneTry,
    })
    return readNewest(this.account.id, peerId)(answer)
  }

  private async reject(command: ChatCommand, reason: string): Promise<void> {
    const { commands, events, refreshInbox } = this.services
    const { requestId, peerUserId: peerId } = command
    const accountId = this.account.id
    await commands.reject(accountId, requestId, reason)
    // The message may have been changed elsewhere, and this device does not know yet.
    if ('messageId' in command) this.replay([peerId])
    else refreshInbox(accountId)
    events.publish(new ChatMutationFailedEvent(accountId, peerId, reason, command.action))
  }
}

const isRefusal = (error: SocketPushException) => !error.outcomeUnknown && !error.retryableRejection

const readNewest = (accountId: string, peerId: string): JsonReader<NewestMessages> =>
  object((field, json) => {
    const [conversation] = readInboxPreviews([peerId])(json).conversations
    if (!conversation) {
      // A conversation that cannot be read may have new messages; one that the service does not know has none.
      const isUnknown =
        field('conversations', list(record), []).length === 0 &&
        field('remainingPeers', list(text), []).length === 0
      if (!isUnknown) throw new FormatException('The conversation cannot be read')
      return { incoming: null, own: null }
    }
    const { lastIncomingMessageId: incoming, lastMessageId, lastMessageDeleted, senderUserId } = conversation
    const own = senderUserId === accountId && !lastMessageDeleted ? lastMessageId : null
    // Throws for an id without a position: its message could be newer than all others.
    for (const messageId of [incoming, own]) if (messageId !== null) MessagePosition.key(messageId)
    return { incoming, own }
  })
