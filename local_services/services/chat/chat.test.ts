/*
 * Tests the chat from the outside, through signed-in sockets and HTTP requests, with the coach and
 * the athlete as the two people. Each test gets newly started services, signs in one or more
 * devices, and compares replies and events with what it expects. Requests go out with ask, which
 * waits for the event that answers them, or with push, which returns the direct reply. To play a
 * device that was offline, a test closes its socket and calls connect with the client from the
 * earlier sign-in. Message keys come from one counter that runs on through all tests.
 */
import { randomBytes, randomUUID } from 'node:crypto'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { athlete, coach } from '../../people/first_people.ts'
import { type RunningLocalServices, startLocalServices } from '../../start_local_services.ts'
import { connect, signInDevice, type TestSocket } from '../../test_socket.ts'

let running: RunningLocalServices
let printed: string[]

beforeEach(async () => {
  printed = []
  running = await startLocalServices({ print: (line) => printed.push(line) })
})
afterEach(() => running.close())

const namespace = randomUUID()
/**
 * Together with the namespace, this number identifies a message to the server. It is not reset
 * between tests. The test of lost acknowledgements turns it back on purpose to send the same key
 * twice.
 */
let keys = 0

/**
 * Each call uses up a key, even if the draft is then refused. Without ttlSeconds the message is an
 * ordinary one: JSON.stringify leaves the undefined field out, and hasTimed is false.
 */
const draft = (receiverUserId: string, content: string, ttlSeconds?: number) => ({
  key: ++keys,
  clientKeyNamespace: namespace,
  receiverUserId,
  type: 'text',
  value: JSON.stringify({ content, encryptionType: 'none', ttlSeconds }),
  workspaceId: null,
  isSecret: false,
  hasTimed: ttlSeconds !== undefined,
  replyToMessage: null,
})

/** Sends a message and returns its id. */
async function send(socket: TestSocket, ...message: Parameters<typeof draft>) {
  // The three naming fields are set apart because the acknowledgement must repeat them. This shows
  // that it belongs to this message and not to another one.
  const { key, clientKeyNamespace, receiverUserId, ...rest } = draft(...message)
  const name = { key, clientKeyNamespace, receiverUserId }
  const acknowledged = await socket.ask('send.message', { ...name, ...rest }, 'send.success.message')
  expect(acknowledged).toMatchObject(name)
  return String(acknowledged.messageId)
}

/**
 * Gives false if there is no list of messages, so that a comparison fails with a readable
 * difference instead of an exception.
 */
const contents = (messages: unknown) =>
  Array.isArray(messages) && messages.map(({ value }) => JSON.parse(value).content)

/**
 * Chunks of timed messages are sent before the completed event, so they have arrived when this
 * resolves. Missed receipts and the user's own timed messages follow after it.
 */
const catchUp = (socket: TestSocket) =>
  socket.ask('sync.offline.messages.request', { sessionId: 's' }, 'sync.offline.messages.completed')

/**
 * Asks for the newest 30 messages unless the request says otherwise. Its fields come last, so they
 * replace the defaults.
 */
const historyRequest = (peerUserId: string, request: object) => ({
  sessionId: `s::${randomUUID()}`,
  peerUserId,
  mode: 'latest',
  cursorMessageId: '',
  fromMessageId: null,
  snapshotUpperMessageId: null,
  clientKeyNamespace: namespace,
  pageIndex: 0,
  limit: 30,
  sendDateTime: 0,
  ...request,
})

it('delivers messages and receipts once to each of the other devices of both people', async () => {
  const phone = await signInDevice(running, coach)
  const tablet = await signInDevice(running, coach)
  const other = await signInDevice(running, athlete)
  const messageId = await send(phone.socket, athlete.id, 'سلام')
  const message = { messageId, senderUserId: coach.id, receiverUserId: athlete.id, type: 'text', revision: 0 }
  expect(await other.socket.next('receive.message')).toMatchObject(message)
  expect(await tablet.socket.next('sync.own.message')).toMatchObject({ forUserId: coach.id, ...message })

  const range = { fromMessageId: messageId, toMessageId: messageId }
  await other.socket.push('seen.range', { peerUserId: coach.id, ...range })
  const seen = { forUserId: coach.id, senderUserId: coach.id, receiverUserId: athlete.id, ...range }
  expect(await phone.socket.next('seen.range')).toMatchObject(seen)
  await tablet.socket.next('seen.range')
  // Events that were awaited are no longer in the list. Anything left would be a duplicate or an
  // event for the wrong device, such as the phone's own message coming back to it.
  for (const { socket } of [phone, tablet, other]) expect(socket.events).toEqual([])
})

it('sends a message once, even if its acknowledgement was lost', async () => {
  const { client, socket } = await signInDevice(running, coach)
  // The server stores the message, but the connection closes before the sender hears of it.
  running.services.faults.order({ method: 'PUSH', path: 'send.message', answer: 'lost' })
  // This send cannot succeed. Its error is caught here because Vitest reports unhandled rejections
  // as failures.
  void send(socket, athlete.id, 'سلام').catch(() => undefined)
  await socket.closed()

  const again = await connect(running, coach.id, client)
  const request = { sessionId: 's', receiverUserId: athlete.id, clientKeyNamespace: namespace, messages: [] }
  // Asks about the lost key and the one after it, which has not been used. If the lost key was 2,
  // then 2 is found and 3 is missing.
  const status = await again.ask(
    'sync.pending.messages.request',
    { ...request, clientKeys: [keys, keys + 1] },
    'sync.pending.messages.response',
  )
  expect(status).toMatchObject({ messages: [{ clientKey: String(keys) }], missingKeys: [keys + 1] })

  // The next draft gets the same key again, like a client that repeats a message. It must receive
  // the id that the server already reported, and the history must hold one message, not two.
  keys -= 1
  const messageId = await send(again, athlete.id, 'سلام')
  expect(status.messages).toMatchObject([{ messageId }])
  const history = historyRequest(athlete.id, {})
  const page = await again.ask('sync.history.messages.request', history, 'sync.history.messages.response')
  expect(page.messages).toMatchObject([{ messageId, clientKey: `${namespace}:${keys}` }])
})

it('keeps messages, except timed ones, for each device until that device has acknowledged them', async () => {
  const phone = await signInDevice(running, athlete)
  const tablet = await signInDevice(running, athlete)
  // Both devices have to be known before the messages are sent. A device that first connects later
  // gets none of them, as the end of this test shows.
  await catchUp(phone.socket)
  await catchUp(tablet.socket)
  phone.socket.socket.close()
  tablet.socket.socket.close()
  const { socket } = await signInDevice(running, coach)
  const sent = []
  for (const text of ['یک', 'دو', 'سه']) sent.push(await send(socket, athlete.id, text))

  const pageOf = (device: TestSocket, request: object) =>
    device.ask(
      'ordinary.delivery.request',
      { requestId: randomUUID(), peerUserId: coach.id, ...request },
      'ordinary.delivery.response',
    )
  // Three messages are waiting, so a limit of two leaves one for a second page.
  const page = { operation: 'page', continuation: null, limit: 2, maxBytes: 1_833_984 }
  const back = await connect(running, athlete.id, phone.client)
  const first = await pageOf(back, page)
  expect(contents(first.messages)).toEqual(['یک', 'دو'])
  // Fetching a page acknowledges nothing: the page reaches the second message, but the delivered
  // position is still null.
  expect(first).toMatchObject({
    hasMore: true,
    pageThroughMessageId: sent[1],
    deliveredThroughMessageId: null,
  })
  const last = await pageOf(back, { ...page, continuation: first.continuation })
  expect([contents(last.messages), last.hasMore, last.continuation]).toEqual([['سه'], false, null])
  // A hundred bytes are too few for even one message. The page is then empty but still says that
  // there is more, so a client must not take an empty page for the end.
  const tight = await pageOf(back, { ...page, maxBytes: 100 })
  expect(tight).toMatchObject({ messages: [], hasMore: true, byteLimited: true })
  // One acknowledgement of the last id covers all three messages, so the next page is empty.
  expect(await pageOf(back, { operation: 'ack', lastDeliveredMessageId: sent[2] })).toMatchObject({
    deliveredThrough: sent[2],
  })
  expect((await pageOf(back, page)).messages).toEqual([])

  const other = await connect(running, athlete.id, tablet.client)
  // The phone's acknowledgement does not count for the tablet, which still gets all three.
  expect((await pageOf(other, { ...page, limit: 100 })).messages).toHaveLength(3)
  const invalid = { ...page, requestId: randomUUID(), peerUserId: coach.id, continuation: randomUUID() }
  expect(await other.push('ordinary.delivery.request', invalid)).toMatchObject({
    response: { reason: 'invalid_delivery_continuation' },
  })
  // Nothing is delivered to a new device, because it finds these messages in the history.
  const fresh = await signInDevice(running, athlete)
  expect((await pageOf(fresh.socket, page)).messages).toEqual([])
})

it('delivers timed messages in chunks, and tells a returning sender that they were seen', async () => {
  const reader = await signInDevice(running, athlete)
  await catchUp(reader.socket)
  reader.socket.socket.close()
  const sender = await signInDevice(running, coach)
  await catchUp(sender.socket)
  const messageId = await send(sender.socket, athlete.id, 'راز', 30)
  sender.socket.socket.close()
  // The sender must be gone before the message is read. Otherwise the receipt could arrive live,
  // and the test would not show that it is repeated later.
  await sender.socket.closed()

  const back = await connect(running, athlete.id, reader.client)
  await catchUp(back)
  expect(contents((await back.next('sync.offline.messages.chunk')).messages)).toEqual(['راز'])
  const confirmed = { deliveredMessages: [{ messageId, senderUserId: coach.id }], isRead: false }
  await back.push('sync.delivery.messages.update', confirmed)
  // The message is still unseen here, so only the confirmed delivery keeps it from being sent
  // again. The empty event list below proves that no second chunk came.
  await catchUp(back)
  await back.push('seen.message', { messageIds: [messageId], senderUserId: coach.id })
  expect(back.events).toEqual([])

  const returned = await connect(running, coach.id, sender.client)
  await catchUp(returned)
  expect(await returned.next('sync.delivery.messages')).toMatchObject({
    forUserId: coach.id,
    receiverUserId: athlete.id,
    messageIds: [messageId],
    seenDateTime: expect.any(Number),
  })
  const history = historyRequest(athlete.id, {})
  const page = await returned.ask('sync.history.messages.request', history, 'sync.history.messages.response')
  expect(page.messages).toEqual([])
})

it('pages through the history in both directions', async () => {
  const { socket } = await signInDevice(running, coach)
  const ids: string[] = []
  for (let count = 0; count < 12; count += 1) ids.push(await send(socket, athlete.id, String(count)))
  // Both ends are included: range(7, 11) gives five ids.
  const range = (from: number, to: number) => ids.slice(from, to + 1)

  // The numbers in next and upper are places in ids, and a missing one stands for null in the
  // reply. Both cursorMessageId and fromMessageId are themselves left out: going backward from 7
  // to 4 gives 5 and 6. Repeated messages do not count towards the limit, so a limit of 4 after
  // message 2 gives 0 and 1 as well as 3 to 6. The later page with a cursor repeats none. The last
  // case shows that at most ten are repeated: 1 to 10, without 0.
  const cases = [
    { ask: { mode: 'latest', limit: 5 }, ids: range(7, 11), next: 7, upper: 11 },
    { ask: { mode: 'jump' }, ids, upper: 11 },
    { ask: { mode: 'backward', cursorMessageId: ids[7], limit: 5 }, ids: range(2, 6), next: 2 },
    { ask: { mode: 'backward', cursorMessageId: ids[7], fromMessageId: ids[4] }, ids: range(5, 6) },
    // The messages right before the start are repeated.
    {
      ask: { mode: 'forward', fromMessageId: ids[2], limit: 4 },
      ids: [...range(0, 1), ...range(3, 6)],
      next: 6,
      upper: 11,
    },
    {
      ask: {
        mode: 'forward',
        fromMessageId: ids[2],
        cursorMessageId: ids[6],
        snapshotUpperMessageId: ids[9],
        pageIndex: 1,
      },
      ids: range(7, 9),
      upper: 9,
    },
    { ask: { mode: 'forward', fromMessageId: ids[11] }, ids: range(1, 10), upper: 11 },
  ]
  for (const { ask, ids: expected, next, upper } of cases) {
    const request = historyRequest(athlete.id, ask)
    const page = await socket.ask('sync.history.messages.request', request, 'sync.history.messages.response')
    expect(Array.isArray(page.messages) && page.messages.map(({ messageId }) => messageId)).toEqual(expected)
    expect(page).toMatchObject({
      sessionId: request.sessionId,
      mode: request.mode,
      hasMore: next !== undefined,
      nextCursorMessageId: next === undefined ? null : ids[next],
      snapshotUpperMessageId: upper === undefined ? null : ids[upper],
    })
  }
})

it('edits and deletes a message for both people, refuses outdated edits, and updates devices that return', async () => {
  const { client, socket } = await signInDevice(running, coach)
  const other = await signInDevice(running, athlete)
  const messageId = await send(socket, athlete.id, 'سلم')
  const mutate = (change: object) => ({
    requestId: randomUUID(),
    peerUserId: athlete.id,
    messageId,
    ...change,
  })
  const value = JSON.stringify({ content: 'سلام', encryptionType: 'none' })
  // A new message has revision 0, so this edit fits and raises it to 1.
  const edit = mutate({ action: 'edit', expectedRevision: 0, value })

  const result = await socket.ask('chat.mutate', edit, 'chat.mutation.result')
  const edited = { action: 'edit', messageId, messageRevision: 1, value }
  expect(result).toMatchObject({ requestId: edit.requestId, peerUserId: athlete.id, events: [edited] })
  expect(await other.socket.next('chat.mutations')).toMatchObject({ peerUserId: coach.id, events: [edited] })
  // A repeated command gets the same answer. Another edit of the earlier text is refused.
  expect(await socket.ask('chat.mutate', edit, 'chat.mutation.result')).toEqual(result)
  // The new request id makes this a command of its own. It still expects revision 0, but the
  // message is at 1 by now.
  const late = { ...edit, requestId: randomUUID() }
  expect(await socket.push('chat.mutate', late)).toMatchObject({ response: { reason: 'revision_conflict' } })

  other.socket.socket.close()
  await socket.ask('chat.mutate', mutate({ action: 'delete' }), 'chat.mutation.result')
  // This edit is outdated as well, but the deletion is the reason that is given.
  expect(await socket.push('chat.mutate', { ...edit, requestId: randomUUID() })).toMatchObject({
    response: { reason: 'message_deleted' },
  })
  const back = await connect(running, athlete.id, other.client)
  // No place is given, so the whole log is asked for. It holds only the deletion: the earlier edit
  // of the same message is gone from it. The head is null because the only message was deleted.
  const missed = { sessionId: randomUUID(), peerUserId: coach.id, includeHistoryHead: true }
  expect(await back.ask('chat.mutations.request', missed, 'chat.mutations.response')).toMatchObject({
    events: [{ action: 'delete', messageId }],
    historyHead: null,
    hasMore: false,
  })

  // This becomes the newest message, and so the boundary up to which the coach's side is cleared.
  const boundary = await send(socket, athlete.id, 'خداحافظ')
  const clear = { requestId: randomUUID(), peerUserId: athlete.id, action: 'deleteConversation', scope: 'me' }
  await socket.ask('chat.mutate', clear, 'chat.mutation.result')
  const changes = { sessionId: randomUUID() }
  const event = 'chat.conversation.changes'
  const again = await connect(running, coach.id, client)
  expect(await again.ask(`${event}.request`, changes, `${event}.response`)).toMatchObject({
    events: [{ action: 'deleteConversation', peerUserId: athlete.id, boundary }],
  })
  // With the scope 'me', the other person has no such change, and the chat stays in their inbox,
  // as the last check shows.
  expect(await back.ask(`${event}.request`, changes, `${event}.response`)).toMatchObject({ events: [] })

  const window = { operation: 'window', cursor: null, includePreviews: true }
  const inboxOf = (device: TestSocket) =>
    device.ask('inbox.reconcile.request', { requestId: randomUUID(), ...window }, 'inbox.reconcile.response')
  expect(await inboxOf(again)).toMatchObject({ heads: [], scanComplete: true, totalConversationCount: 0 })
  expect(await inboxOf(back)).toMatchObject({
    heads: [{ withId: coach.id }],
    conversations: [{ withId: coach.id, lastMessageId: boundary, hasPendingDelivery: true, hasTimed: false }],
    remainingPeers: [],
  })
})

it('limits the number of pushes, and says when to try again', async () => {
  const { socket } = await signInDevice(running, coach)
  // The first push uses up the quota and the second is refused. Sending a message still works
  // afterwards, so it does not count towards this quota.
  running.services.quotas.sync = 1
  await socket.push('presence.subscribe', { userIds: [] })
  expect(await socket.push('presence.subscribe', { userIds: [] })).toMatchObject({
    response: { reason: 'rate_limited', retryAfterMs: expect.any(Number) },
  })
  await send(socket, athlete.id, 'سلام')
})

it('lets nobody write to users who have blocked them, or load the history with them', async () => {
  const { socket } = await signInDevice(running, coach)
  // Sent before the block, so that there is a history to refuse.
  await send(socket, athlete.id, 'سلام')
  const other = await signInDevice(running, athlete)
  await other.client.request('POST', `/chat/api/blocks/${coach.id}`)
  expect(await socket.push('send.message', draft(athlete.id, 'سلام؟'))).toMatchObject({
    response: { reason: 'blocked' },
  })
  expect(await socket.push('sync.history.messages.request', historyRequest(athlete.id, {}))).toMatchObject({
    response: { reason: 'sync_blocked' },
  })
  // The action is accepted before the block is checked, so the sender gets no sign of it. The
  // athlete's events show that it was dropped: they contain only the change of the block.
  await socket.push('message.action', { receiverUserId: athlete.id, type: 'typing' })
  expect(other.socket.events.map(([event]) => event)).toEqual(['user.block.changed'])
})

it("stores a system message, and tells the user's devices when it was read", async () => {
  const { client, socket } = await signInDevice(running, coach)
  const wording = { title: 'سلام', body: 'خوش آمدید' }
  running.services.tell(coach.id, { fa: wording, en: wording })
  const { eventId } = await socket.next('system.message.created')
  expect((await client.request('PUT', `/chat/api/system-messages/${eventId}/read`)).status).toBe(204)
  expect(await socket.next('system.message.read')).toEqual({ messageId: eventId })
  // An empty object matches any item, but the length must fit. So the new message comes first,
  // followed by two that this test did not create.
  expect((await client.request('GET', '/chat/api/system-messages')).body).toMatchObject({
    items: [{ eventId, readAt: expect.any(String), notification: { translations: { fa: wording } } }, {}, {}],
  })
})

it('sends push messages that say what has happened, but contain none of the text', async () => {
  const { client } = await signInDevice(running, athlete)
  // In base64url, 32 bytes take 43 characters, and Node.js adds no padding. The equals sign brings
  // the length to 44, a multiple of four.
  const secret = `${randomBytes(32).toString('base64url')}=`
  const registration = {
    installationId: randomUUID(),
    installationSecret: secret,
    pushIdentifier: 'phone',
    identifierType: 'Fid',
    platform: 'Android',
    appVersion: '1.0.0',
    revision: 1,
    registrationVersion: randomUUID(),
    generation: 1,
    revocationSecret: secret,
  }
  await client.request('POST', '/notification/api/notifications/devices', registration)
  const { socket } = await signInDevice(running, coach)
  const eventId = await send(socket, athlete.id, 'راز')
  // The same word is used in the chat message and in both languages here, so one search below
  // covers every text.
  running.services.tell(athlete.id, { fa: { title: 'راز', body: 'راز' }, en: { title: 'راز', body: 'راز' } })

  const { messages } = running.services.outbox
  expect(messages).toMatchObject([
    { pushIdentifier: 'phone', data: { eventType: 'ChatMessageReceived', eventId, senderId: coach.id } },
    { pushIdentifier: 'phone', data: { eventType: 'SystemMessageReceived', recipientUserId: athlete.id } },
  ])
  // Searching the whole JSON finds the word in any field, because JSON.stringify does not escape
  // Persian letters.
  expect(JSON.stringify(messages)).not.toContain('راز')
})
