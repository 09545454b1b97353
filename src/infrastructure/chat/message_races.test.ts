/*
 * Runs random stories in which a simulated server and the real repositories change one
 * conversation, and checks the stored messages after each event on the device. `play` lets the
 * server act, then passes one of its news or a user action to `take`, which may kill the
 * application midway and then calls `check`. `check` compares the visible messages with the
 * previous ones in `shownBefore`. The actions note in `removed`, `hidden`, `lost` and `read` what
 * the user did, and `settle` works out from these records which messages must be left at the end.
 */
import { expect, it } from 'vitest'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { plainPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { MortalApplication } from '@/infrastructure/database/test/mortal_application'
import { playStories, type Random } from '@/infrastructure/database/test/random_from'
import { accountId, conversation, peerId, sentAt } from '@/infrastructure/database/test/sample_messages'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { openRepositories, type Repositories } from './test/message_repositories'
import { TalkativeServer, textOf, type Written } from './test/talkative_server'

/**
 * Each run hands the repositories to the action anew, so an action must not keep them for later.
 * Its result is not used here: a value that a caller needs has to leave through an outer variable,
 * as in `answerCommands`.
 */
type Action = (repositories: Repositories) => Promise<unknown>

/** Plays random events of a conversation, here and on the server, and checks the messages after each. */
class Story {
  /** The names of all events so far, which a failed test reports. */
  readonly steps: string[] = []
  private time = sentAt(2000)
  private readonly clock = { now: () => this.time }
  private readonly application = new MortalApplication((file) => openRepositories(file, this.clock))
  /**
   * `play` replaces this server once the namespace of the database is known. The event functions
   * below read `this.server` when they are called, so they reach the new one.
   */
  private server = new TalkativeServer('', this.clock)
  /** The ids of messages that the user has deleted on this device. */
  private readonly removed = new Set<string>()
  /** The ids of messages that the user has deleted or cleared for everyone, by the command's id. */
  private readonly hidden = new Map<string, readonly string[]>()
  /**
   * The ids of messages that may or may not come back: timed ones whose clearing the server has refused, and drafts
   * that the user deleted before the server had confirmed them.
   */
  private readonly lost = new Set<string>()
  /** The ids of timed messages that the user has read. */
  private readonly read = new Set<string>()
  private shownBefore: readonly PrivateMessage[] = []

  constructor(private readonly random: Random) {}

  async play(): Promise<void> {
    await this.application.run(async ({ sync }) => {
      this.server = new TalkativeServer(await sync.databaseNamespace(accountId), this.clock)
    })
    for (let i = 0; i < 60; i++) {
      // The server acts first. The device learns of it only when the matching news is picked,
      // which can be many rounds later and after newer news.
      this.pick(this.elsewhere)?.()
      // Without news to pick, the round falls back to a user action, so every round has an event
      // on the device.
      const news = this.random(2) ? this.pick(this.server.news) : undefined
      const [name, action] = news
        ? [news.name, news.arrive]
        : (this.pick(Object.entries({ ...this.user, ...this.forEveryone })) ?? [])
      // About one event in four gets a limit of 0 to 39 database statements, so that a kill can
      // fall between any two steps of an action.
      if (name && action) await this.take(name, action, this.random(4) ? undefined : this.random(40))
      // A round takes 0 to 19 seconds, so a timed message of 60 seconds stays for at least three
      // more rounds after it was read, and other events can meet it while its time runs.
      await this.wait(this.random(20))
    }
    await this.settle()
  }

  /**
   * The random guards make some events rarer: `random(4) || clear()` clears only on a 0, about
   * once in four picks. Edits are limited to messages without a lifetime.
   */
  private readonly elsewhere = [
    () => this.server.receive({ isOwn: false, localId: null, ttlSeconds: this.random(4) ? null : 60 }),
    () => this.server.receive({ isOwn: false, localId: null, ttlSeconds: null }),
    () => this.server.receive({ isOwn: true, localId: null, ttlSeconds: this.random(4) ? null : 60 }),
    () => this.server.showToPeer(),
    () => this.server.tellHistory(),
    () => this.change((message) => message.ttlSeconds === null && this.server.edit(message)),
    () => this.random(2) && this.change((message) => this.server.delete(message)),
    () => this.random(4) || this.server.clear(),
  ]

  private readonly user: Record<string, Action> = {
    // With 10 messages on the server, the argument of `sentAt` lies between 29 and 37, so a later
    // draft can have an earlier time than the one before it.
    write: ({ messages }) => {
      // The phone's clock differs from the server's.
      const time = sentAt(3 * this.server.messages.length + this.random(9) - 1)
      const sides = { userAccountId: accountId, senderId: accountId, receiverId: peerId }
      const payload = plainPayload(textOf(0), this.random(4) ? null : 60)
      return messages.add(
        createPrivateMessage({
          ...sides,
          messageId: null,
          type: this.random(4) ? 'text' : 'voice',
          payload,
          sentAt: time,
          status: 'sending',
        }),
      )
    },

    // `shown` starts with the newest message, so an older voice draft gets its turn only when no
    // newer one is still sending.
    bringFile: async ({ messages, outbound }) => {
      const voice = (await shown(messages)).find(
        ({ type, status }) => type === 'voice' && status === 'sending',
      )
      if (voice?.id) await outbound.noteFileArrived(accountId, voice.id)
    },

    send: async ({ outbound }) => {
      const [draft] = await outbound.getSendingMessages(accountId)
      if (!draft?.id) return
      const key = { ...conversation, localId: draft.id }
      // Only the caller that gets the claim may send. A kill after this line leaves the draft
      // claimed, whether or not the server has the message, and `askAboutDrafts` then has to find
      // out.
      if ((await outbound.claimOutboundSend(key)) !== 'claimed') return
      const arrives = this.random(4) > 0
      if (arrives) this.server.receive({ isOwn: true, localId: draft.id, ttlSeconds: draft.ttlSeconds })
      // The connection may break before the answer, so the device does not know whether the message has arrived.
      const next = this.random(2) ? 'sending' : 'failed'
      // Of 12 sends, about 3 do not arrive and are always set back. Of the 9 that arrive, about 3
      // are set back too, so a later attempt can send the same local id to the server again.
      if (!arrives || this.random(3) === 0) await outbound.transitionOutboundDraft(key, 'sentToServer', next)
    },

    retry: async ({ messages, outbound }) => {
      const failed = (await shown(messages)).find(({ status }) => status === 'failed')
      if (failed?.id) await outbound.claimFailedForRetry(accountId, failed.id)
    },

    // Plays the server's answer about unconfirmed drafts. If 7 and 9 are waiting and the server
    // has a message with local id 7, only 9 is reported as missing.
    askAboutDrafts: async ({ outbound }) => {
      const known = new Set(this.server.messages.map(({ localId }) => localId))
      const waiting = await outbound.getPendingLocalIdsInGap(conversation, null, null)
      const missing = waiting.filter((id) => !known.has(id))
      await outbound.markReconciliationMissing(conversation, missing)
    },

    look: async ({ messages, receipts }) => {
      const received = (await shown(messages)).filter(({ senderId }) => senderId === peerId)
      for (const { messageId, ttlSeconds } of received) {
        if (!messageId || !ttlSeconds) continue
        // Only a mark that took effect counts as read, because `settle` expects read timed
        // messages to expire and unread ones to stay.
        if (await receipts.markSingleMessageSeen(conversation, messageId, this.time)) this.read.add(messageId)
      }
      // The list runs from the newest to the oldest, so its first element is the end of the range
      // and its last element the start.
      const [last, first] = [received[0]?.messageId, received.at(-1)?.messageId]
      if (!first || !last) return
      const sides = { forUserId: accountId, senderUserId: peerId, receiverUserId: accountId }
      const range = { ...sides, fromMessageId: first, toMessageId: last }
      await receipts.applyOrdinarySeenRange(range, this.time, { queue: true })
    },

    askForInbox: async ({ chats }) => {
      const chat = await chats.getChatByPeerId(conversation)
      this.server.tellInbox(chat?.projectionVersion ?? 0)
    },

    remove: async ({ messages, mutations, outbound }) => {
      const message = this.pick(await shown(messages))
      if (message?.messageId) {
        // `removed` is a strict promise that the message stays away, so the id is added only after
        // the deletion has succeeded. `lost` merely loosens the final comparison, so a draft can
        // be noted there before it is discarded.
        await mutations.deleteMessage(conversation, message.messageId)
        this.removed.add(message.messageId)
      } else if (message?.id) {
        this.takeBack([message])
        await outbound.discardDraft({ ...conversation, localId: message.id })
      }
    },
  }

  /** Changes for everyone, which the server may refuse. */
  private readonly forEveryone = {
    removeForAll: async ({ messages, mutations }) => {
      const ordinary = (await shown(messages)).filter((one) => one.messageId && one.ttlSeconds === null)
      const messageId = this.pick(ordinary)?.messageId
      if (!messageId) return
      const command = { ...this.newCommand(), action: 'delete', messageId } as const
      await mutations.deleteMessage(conversation, messageId, command)
      // The ids are kept under the id of the command, so that `showAgain` can withdraw exactly
      // this expectation.
      this.hidden.set(command.requestId, [messageId])
    },

    clearForAll: async ({ messages, mutations }) => {
      if (this.random(6)) return
      this.takeBack(await shown(messages))
      // The newest id known to the device is the limit of the clearing. If the server has messages
      // 1 to 5 and the device knows 3 as its newest, 1 to 3 must stay hidden, even those that
      // never arrived here, while 4 and 5 may still appear. If no id is known, none is expected to
      // be hidden.
      const newest = await mutations.latestKnownMessageId(conversation)
      const action = this.random(2) ? 'clear' : 'deleteConversation'
      const command = { ...this.newCommand(), action, scope: 'everyone' } as const
      await mutations.clearChat(conversation, newest, command)
      const ids = this.server.messages.map(({ id }) => id)
      const isCleared = (id: string) => newest !== null && MessagePosition.compare(id, newest) <= 0
      this.hidden.set(command.requestId, ids.filter(isCleared))
    },

    sendCommands: async ({ commands }) => {
      // Sends only the oldest command, because the next one waits for the answer to it.
      const [command] = await commands.pending(accountId)
      if (!command || command.action === 'edit') return
      this.server.obey(command, this.random(3) === 0, () => this.showAgain(command.requestId))
    },
  } satisfies Record<string, Action>

  /**
   * Looks for drafts that have reached the server without the device knowing it. Their server copy
   * may still arrive under an id that the device could not delete. Confirmed messages are skipped,
   * and so are drafts that never arrived.
   */
  private takeBack(messages: readonly PrivateMessage[]): void {
    const drafts = messages.filter(({ messageId }) => messageId === null).map(({ id }) => id)
    for (const { id, localId } of this.server.messages) if (drafts.includes(localId)) this.lost.add(id)
  }

  private newCommand() {
    return { requestId: crypto.randomUUID(), peerUserId: peerId }
  }

  /**
   * Drops the expectation of one command only: a message that was also deleted on its own, or by
   * another command, still counts as removed. An unknown request id changes nothing.
   */
  private showAgain(requestId: string): void {
    const ids = this.hidden.get(requestId) ?? []
    this.hidden.delete(requestId)
    // The history does not contain timed messages, so it cannot bring them back.
    const timed = this.server.messages.filter(({ id, ttlSeconds }) => ttlSeconds && ids.includes(id))
    for (const { id } of timed) this.lost.add(id)
  }

  private isRemoved(id: string): boolean {
    return this.removed.has(id) || [...this.hidden.values()].some((ids) => ids.includes(id))
  }

  /**
   * The name is noted before the action runs, so that a failed test also reports the event that
   * broke it. The check follows even after a kill, because a half-finished action must leave
   * consistent data as well.
   */
  private async take(name: string, action: Action, statementsLeft?: number): Promise<void> {
    this.steps.push(name)
    const survived = await this.application.run(action, statementsLeft).catch((error: unknown) => {
      // The device refuses messages of a conversation while the server does not know that it was cleared.
      if (!(error instanceof ObsoleteWorkException)) throw error
      return true
    })
    if (!survived) this.steps.push('killed')
    // A receipt can arrive after the end of the message's lifetime. `wait` removes such a message.
    if (name.startsWith('receipt')) await this.wait(0)
    await this.check()
  }

  private async wait(seconds: number): Promise<void> {
    this.time += 1000 * seconds
    await this.application.run(({ timed }) => timed.removeExpired(accountId))
  }

  private async check(): Promise<void> {
    await this.application.run(async ({ messages, chats }) => {
      const now = await shown(messages)
      // Drafts have no message id yet and drop out here.
      const ids = now.flatMap(({ messageId }) => messageId ?? [])
      expect(new Set(ids).size, 'none is doubled').toBe(ids.length)
      const isGone = (id: string) => this.isRemoved(id) || this.server.gone.has(id)
      expect(ids.filter(isGone), 'none is shown after its deletion').toEqual([])
      const isOver = ({ expiresAt }: PrivateMessage) => expiresAt !== null && expiresAt <= this.time
      expect(now.filter(isOver), 'none is shown after its time').toEqual([])
      // Messages are matched by their local id, which a draft keeps when it gets its message id.
      // One that has disappeared passes, since it may have been deleted or have expired.
      for (const before of this.shownBefore) {
        const after = now.find(({ id }) => id === before.id)
        if (before.status === 'seen' && after) expect(after.status, 'seen stays seen').toBe('seen')
        expect(after?.revision ?? before.revision, 'no text goes back').toBeGreaterThanOrEqual(
          before.revision,
        )
      }
      this.shownBefore = now

      // The chat matches the messages, even if the application was killed.
      const chat = await chats.getChatByPeerId(conversation)
      // `told` is null if there is no chat, if the chat shows a draft, or if it shows nothing. In
      // the first and last case, no message may be visible at all.
      const told = chat?.typeLocalId === null ? chat.lastMessageId : null
      if (told === null) {
        expect(chat?.typeLocalId ?? null, 'the chat shows the newest one').toBe(now[0]?.id ?? null)
      } else {
        // Only the inbox knows the message in the preview, or its latest text.
        expect(isGone(told), 'the chat shows none after its deletion').toBe(false)
        // The message in the preview need not be stored here, but no stored one may be newer: with
        // 8 in the preview, 7 and 5 pass, while 9 fails.
        const isAsNew = (id: string) => MessagePosition.compare(told, id) >= 0
        expect(ids.every(isAsNew), 'the chat shows the newest one').toBe(true)
      }
      expect(chat?.unreadMessageCount ?? 0, 'the badge').toBe(await messages.getUnreadCount(conversation))
    })
  }

  /** Lets everything be sent and arrive, and checks that nothing was lost. */
  private async settle(): Promise<void> {
    const { bringFile, send, retry, askAboutDrafts } = this.user
    // A draft that has arrived without an answer does not count as unsent, because the history
    // will confirm it.
    const isUnsent = ({ messageId, id }: PrivateMessage) =>
      messageId === null && !this.server.messages.some(({ localId }) => localId === id)
    while (this.shownBefore.some(isUnsent)) {
      for (const [name, action] of Object.entries({ bringFile, send, askAboutDrafts, retry }))
        if (action) await this.take(name, action)
    }
    // Commands have to be answered before the news arrive, because the device refuses messages
    // while a clearing is still open.
    await this.answerCommands()
    this.server.showToPeer()
    this.server.tellHistory()
    // Each place is drawn once before sorting, because a comparison that draws new numbers would
    // contradict itself.
    const inAnyOrder = this.server.news.map((news) => ({ ...news, place: this.random(1000) }))
    inAnyOrder.sort((a, b) => a.place - b.place)
    // All news come twice, because a receipt that arrives before its message has no effect.
    for (const { name, arrive } of [...inAnyOrder, ...inAnyOrder]) await this.take(name, arrive)
    // An hour is far longer than the lifetime of 60 seconds, so every timed message whose time has
    // started is gone afterwards.
    await this.wait(3600)
    await this.check()
    // Own timed messages have been shown to the peer and read ones have started their time, so
    // both must have expired. Unread timed messages from the peer must still be there.
    const left = this.server.remaining.filter(
      ({ id, isOwn, ttlSeconds }) => !this.isRemoved(id) && !(ttlSeconds && (isOwn || this.read.has(id))),
    )
    // Uncertain ids are left out on both sides, so they may be present or absent. A draft that is
    // still without a message id is not left out and fails the comparison.
    const isSure = ([id]: (string | null)[]) => !this.lost.has(id ?? '')
    const found = this.shownBefore.map(({ messageId, payload }) => [messageId, payload.content])
    expect(found.filter(isSure)).toEqual(
      left
        .toReversed()
        .map(({ id, revision }) => [id, textOf(revision)])
        .filter(isSure),
    )
    const own = this.shownBefore.filter(({ senderId }) => senderId === accountId)
    expect(own.filter(({ status }) => status !== 'seen')).toEqual([])
  }

  private async answerCommands(): Promise<void> {
    const count = async () => {
      let waiting = 0
      await this.application.run(async ({ commands }) => {
        waiting = (await commands.pending(accountId)).length
      })
      return waiting
    }
    // Each round sends one command and delivers the answers before the next, since later commands
    // wait for them.
    while ((await count()) > 0) {
      await this.take('sendCommands', this.forEveryone.sendCommands)
      for (const { name, arrive } of this.server.answers) await this.take(name, arrive)
    }
  }

  private change(change: (message: Written) => void): void {
    const message = this.pick(this.server.remaining)
    if (message) change(message)
  }

  /**
   * An empty list yields undefined, which callers have to handle. `|| 1` keeps the range of the
   * random number from being empty.
   */
  private pick<T>(list: readonly T[]): T | undefined {
    return list[this.random(list.length || 1)]
  }
}

/** Returns all visible messages of the conversation, the newest first. */
async function shown(messages: Repositories['messages']): Promise<PrivateMessage[]> {
  const found: PrivateMessage[] = []
  for (;;) {
    // The oldest message found so far is the limit for the next page. Only an empty page ends the
    // loop, so a short page is not taken for the last one.
    const page = await messages.getMessages(conversation, { beforeLocalId: found.at(-1)?.id })
    if (page.length === 0) return found
    found.push(...page)
  }
}

// Each story starts with its own application, server and records. The time limit is in
// milliseconds, about 16 hours, so that long runs with many stories are possible.
it('messages and their chat stay correct, whatever happens in whatever order', async () => {
  await playStories((random) => new Story(random))
}, 60_000_000)
