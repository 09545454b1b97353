/*
 * Plays random histories of one chat against an in-memory database and checks that the chat row
 * ends up agreeing with the stored messages. Each history has four messages and two questions to
 * the inbox, all cut into steps: `store` changes the tables, `tell` lets the chat's preview catch
 * up. `live` interleaves the steps by a seeded random source, and `expectedChat` then derives the
 * right row from the messages themselves.
 */
import { expect, it } from 'vitest'
import type { Chat } from '@/domain/entities/chat/chat'
import type { RecoveredChat } from '@/domain/repositories/chat_repository'
import { emptyChat, previewOfMessage } from '@/domain/services/chat/chat_preview'
import { encodeMessagePreview } from '@/domain/services/chat/message_preview'
import { MessagePosition } from '@/domain/value_objects/message_position'
import { toPrivateMessage } from '@/infrastructure/mappers/private_message_mapper'
import type { AppDatabase } from '../../app_database'
import { openMemoryAppDatabase } from '../../memory_app_database'
import type { PrivateMessageRow } from '../../tables/private_messages'
import { type Random, randomFrom } from '../../test/random_from'
import {
  accountId,
  conversation,
  messageId,
  peerId,
  receivedMessage,
  sentAt,
  sentMessage,
} from '../../test/sample_messages'
import { MessageRemovalDao } from '../chat_changes/message_removal_dao'
import { LocalUnreadProjection } from '../delivery/local_unread_projection'
import { IncomingMessageDao } from '../private_messages/incoming_message_dao'
import { MessagePageDao } from '../private_messages/message_page_dao'
import { OutboundMessageDao } from '../private_messages/outbound_message_dao'
import { PrivateMessageDao } from '../private_messages/private_message_dao'
import { SeenReceiptDao } from '../private_messages/seen_receipt_dao'
import { SendAckDao } from '../private_messages/send_ack_dao'
import { ChatDao } from './chat_dao'
import { ChatPreviewDao } from './chat_preview_dao'

/**
 * One fixed time for all stores and projections, so that a run depends on its seed and not on the
 * real clock.
 */
const now = sentAt(1000)

/** Something that happens to a message: first it is stored, then the chat hears of it, sooner or later. */
interface Step {
  readonly store: () => Promise<unknown>
  readonly tell: () => Promise<unknown>
}

/**
 * Picks by chance whether message `n` is incoming or outgoing and how far its life goes. The
 * returned steps share `localId`, so they have to run in this order.
 */
function lifeOfMessage(database: AppDatabase, n: number, random: Random): Step[] {
  const chats = new ChatPreviewDao(database, now)
  const messages = new PrivateMessageDao(database)
  const receipts = new SeenReceiptDao(database)
  const id = messageId(n)
  // Zero until a store step has made the row; the closures below read it when they run, not when
  // they are built.
  let localId = 0
  const arrive = (message: typeof sentMessage, fromHistory: boolean): Step => ({
    store: async () => {
      const stored = await new IncomingMessageDao(database).persistIncoming(message(n), { now, fromHistory })
      // When a repeated arrival returns nothing, the id from the first one stays.
      localId = stored?.message.id ?? localId
    },
    tell: () => chats.refresh(conversation),
  })
  const remove = {
    store: async () => {
      const stored = await messages.findByLocalId(localId)
      // Decided by the row as it is now: a message with a server id is deleted as such, one
      // without it as a draft. When no row is found, the draft path is taken too.
      if (stored?.message_id) await new MessageRemovalDao(database).deleteMessage(conversation, id)
      else await new OutboundMessageDao(database).deleteDraft({ ...conversation, localId })
    },
    tell: () => chats.refresh(conversation),
  }

  if (random(2) === 0) {
    const see = {
      store: () => receipts.markSingleMessageSeen(conversation, id, now),
      tell: () => chats.refresh(conversation),
    }
    const later = [[], [see], [remove], [see, remove]]
    // The same message arrives live and again from history, so the second arrival meets a row, or
    // a chat, that already knows it.
    return [arrive(receivedMessage, false), arrive(receivedMessage, true), ...(later[random(4)] ?? [])]
  }
  // The clock of the device is wrong by some messages.
  const draft = sentMessage(n, { message_id: null, status: 0, sent_at: sentAt(n + random(8) - 4) })
  // The provisional key comes from the same wrong time. With n = 2 and `random(8)` giving 0 to 7,
  // the draft is placed between `sentAt(-2)` and `sentAt(5)`, while its acknowledgement says
  // `sentAt(2)`; so it may change places with its neighbours.
  draft.server_order_key = MessagePosition.provisional(draft.sent_at)
  const write = {
    store: async () => {
      // A repeated store skips the insert once the id is set; otherwise one message would leave
      // two drafts.
      localId ||= (await messages.insertMessage(draft)).id
    },
    tell: () => chats.refresh(conversation),
  }
  const ack = {
    accountId,
    localId,
    messageId: id,
    sentAt: sentAt(n),
    receiverId: null,
    clientKeyNamespace: null,
  }
  const acknowledge = {
    // `ack` was built while `localId` was still 0, so the current value has to be put over it
    // here.
    store: () => new SendAckDao(database).confirmSendAck({ ...ack, localId }, now),
    tell: () => chats.refresh(conversation),
  }
  const see = {
    store: () =>
      receipts.applyOrdinarySeenRange(
        {
          forUserId: accountId,
          senderUserId: accountId,
          receiverUserId: peerId,
          fromMessageId: id,
          toMessageId: id,
        },
        now,
      ),
    tell: () => chats.refresh(conversation),
  }
  // `see` comes only after `acknowledge`, because the seen range names the message by its server
  // id. `remove` without `acknowledge` deletes a plain draft.
  const later = [[], [acknowledge], [acknowledge, see], [acknowledge, see, remove], [remove]]
  return [write, ...(later[random(5)] ?? [])]
}

/** The server's inbox shows the newest message that it has; the answer may come when the chat has gone on. */
function askInbox(database: AppDatabase): Step {
  // Carries the snapshot from `store` to `tell`; messages may change in between, which makes the
  // answer stale.
  let answer: RecoveredChat | null = null
  return {
    store: async () => {
      const newest = await database.first<PrivateMessageRow>(
        'SELECT * FROM private_messages WHERE message_id IS NOT NULL ORDER BY server_order_key DESC',
      )
      // Without any message that has a server id there is no answer, and `tell` then does nothing.
      if (!newest) return
      // The version is taken together with the snapshot, so that `recover` can compare it with the
      // chat's version at the time of telling. A chat that does not exist yet counts as 0.
      const expectedVersion =
        (await new ChatDao(database).getByUserAndPeer(conversation))?.projectionVersion ?? 0
      const preview = { ...previewOfMessage(toPrivateMessage(newest)), headMessageId: newest.message_id }
      answer = { chat: { ...emptyChat(accountId, peerId), ...preview }, expectedVersion }
    },
    tell: async () => answer && new ChatPreviewDao(database, now).recover(answer),
  }
}

/** The chat as the stored messages tell it. */
async function expectedChat(database: AppDatabase): Promise<Partial<Chat> | null> {
  const row = await new MessagePageDao(database).getLatestMessageForChat(conversation, now)
  const unreadMessageCount = await new LocalUnreadProjection(database).count(conversation, now)
  const message = row && toPrivateMessage(row)
  // Time and status are left out for an empty chat, and `toMatchObject` compares just the fields
  // given here.
  if (!message) return { typeLocalId: null, lastMessageId: null, lastMessage: '', unreadMessageCount }
  return {
    typeLocalId: message.id,
    lastMessageId: message.messageId,
    lastMessage: encodeMessagePreview(message),
    lastMessageStatus: message.status,
    lastMessageTime: message.sentAt,
    unreadMessageCount,
  }
}

/** Steps keep their order for each message; everything else happens at any time, and some of it twice. */
async function live(database: AppDatabase, random: Random): Promise<void> {
  const messages = Array.from({ length: 4 }, (_, i) => lifeOfMessage(database, i + 1, random))
  messages.push([askInbox(database), askInbox(database)])
  // What has been stored but not yet told, or may be told again. It is drawn from at random, so
  // news of a later change can overtake earlier news.
  const news: Step['tell'][] = []
  for (;;) {
    const waiting = messages.filter((steps) => steps.length > 0)
    if (waiting.length === 0 && news.length === 0) return
    // Weighted by what is left: with three queues waiting and one piece of news, a step is taken
    // three times out of four. When one side is empty, the other is always chosen.
    const isStep = random(waiting.length + news.length) < waiting.length
    if (isStep) {
      const step = waiting[random(waiting.length)]?.shift()
      if (!step) continue
      await step.store()
      // One store in four runs twice in a row, so each has to bear repetition.
      if (random(4) === 0) await step.store()
      news.push(step.tell)
    } else {
      const next = random(news.length)
      await news[next]?.()
      // In one case of three the news stays and will be told again, perhaps after newer news.
      if (random(3) > 0) news.splice(next, 1)
    }
  }
}

it('a chat shows its newest message, in whatever order it hears of what happens', async () => {
  // The seed stands in the failure message, since the same seed replays the same order.
  for (let seed = 0; seed < 50; seed++) {
    const database = openMemoryAppDatabase()
    await live(database, randomFrom(seed))
    const chat = await new ChatDao(database).getByUserAndPeer(conversation)
    expect(chat, `seed ${seed}`).toMatchObject((await expectedChat(database)) ?? {})
  }
})
