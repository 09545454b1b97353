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

/** A push is waited for ten seconds, and a connection that is lost seems to stand for up to forty. */
const mostTries = 5
/** Also for who has waited long for a turn: one late answer says nothing. */
const fewestTries = 2
/** In milliseconds, for all tries together: what was written since the clearing waits for them. */
const longestTrying = 60_000
const oneTry = 10_000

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
  /** By the peer. */
  private readonly conversations = new Map<string, GatedWork>()
  /** All at once they would use up what the service allows, and nearly all would be refused, again and again. */
  private readonly fewAtOnce = new RecoveryBudget()
  /** How long each clearing has waited to know what is newest, on all connections together. */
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

  private async sendAll(): Promise<void> {
    const pending = await this.services.commands.pending(this.account.id)
    for (const peerId of new Set(pending.map(({ peerUserId }) => peerUserId))) this.sendingOf(peerId).run()
  }

  /** What the server leaves unanswered holds up its own conversation, and only that. */
  private sendingOf(peerId: string): GatedWork {
    const known = this.conversations.get(peerId)
    if (known) return known
    const send = () => this.sendInOrder(peerId)
    const work = new GatedWork(this.services, this.account, 'ChatMutationSync.send', send)
    this.conversations.set(peerId, work)
    return work
  }

  /** Answers whether something is left over. */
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

  /** False when it has to be sent again. An answer settles it, whatever else that says. */
  private async send(command: ChatCommand, since: number): Promise<boolean> {
    const { commands, changes, guard, questions, refreshInbox, turns } = this.services
    const { requestId, peerUserId: peerId } = command
    const isClearing = 'scope' in command
    try {
      if (isClearing && (await this.isOvertaken(command, since))) return true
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

  /** The server clears all that it has, also what was written since and nobody here has seen. */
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

  /** Null when the server cannot say. */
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
    // It may have been cleared already: the answer was lost, or another device has done so too.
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
    // Elsewhere the message may have been changed, and this device has not heard of it.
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
      // A damaged one may have news; one that the service does not know has none.
      const isUnknown =
        field('conversations', list(record), []).length === 0 &&
        field('remainingPeers', list(text), []).length === 0
      if (!isUnknown) throw new FormatException('The conversation cannot be read')
      return { incoming: null, own: null }
    }
    const { lastIncomingMessageId: incoming, lastMessageId, lastMessageDeleted, senderUserId } = conversation
    const own = senderUserId === accountId && !lastMessageDeleted ? lastMessageId : null
    // One without a place in the order could be newer than any.
    for (const messageId of [incoming, own]) if (messageId !== null) MessagePosition.key(messageId)
    return { incoming, own }
  })
