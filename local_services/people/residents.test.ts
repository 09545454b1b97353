/*
 * Starts complete local services for each test and talks to them as a device of the coach, over
 * HTTP and a socket. `signIn` has to come first in a test: it registers the public key and returns
 * the helpers that derive secrets and send sealed messages to the friend. Tests then wait for
 * socket events, open the answers with the shared secret, and compare them with what the residents
 * recorded in `read`. Printed lines are collected, because residents report failures there.
 */
import { randomUUID } from 'node:crypto'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { type RunningLocalServices, startLocalServices } from '../start_local_services.ts'
import { security } from '../test_client.ts'
import { connect, signInDevice } from '../test_socket.ts'
import { coach, friend } from './first_people.ts'
import { generateKeyPair, openBody, sealBody, sharedSecret } from './sealed_texts.ts'

let running: RunningLocalServices
let printed: string[]

beforeEach(async () => {
  printed = []
  running = await startLocalServices({ print: (line) => printed.push(line) })
  // An answer contains three pauses of this length, so the default of 400 ms would cost more than
  // a second per answer. Residents read the value at each pause, which is why it can be changed
  // after the start.
  running.services.residents.moment = 1
})
afterEach(() => running.close())

/** Signs the coach in and registers a key pair. `secretWith` returns the secret that the coach shares with a user. */
async function signIn() {
  const { client, socket } = await signInDevice(running, coach)
  const { publicKey, privateKey } = generateKeyPair()
  // A resident can only compute the shared secret with this public key, so it is registered before
  // the first message.
  await client.request('POST', `${security}/UserIdentity/Create`, { publicKey })
  const secretWith = async (userId: string) => {
    const { body } = await client.request('GET', `${security}/UserIdentity/PublicKey/${userId}`)
    return sharedSecret(privateKey, String(body.publicKey))
  }
  // The receiver is the friend in each call, so only the secret shared with the friend gives a
  // readable message. `key` stays 1, but the namespace is new each time.
  const write = (secret: Buffer, text: string) =>
    socket.ask(
      'send.message',
      {
        key: 1,
        clientKeyNamespace: randomUUID(),
        receiverUserId: friend.id,
        type: 'text',
        value: JSON.stringify({
          ...sealBody(secret, text),
          encryptionType: 'e2ee',
          senderKeyVersion: 1,
          targetKeyVersion: 1,
        }),
        workspaceId: null,
        isSecret: true,
        hasTimed: false,
        replyToMessage: null,
      },
      'send.success.message',
    )
  return { client, socket, secretWith, write }
}

it('decrypts a message, marks it as seen, shows that somebody is typing, and sends an encrypted answer', async () => {
  const { client, socket, secretWith, write } = await signIn()
  const found = await client.request('GET', `/chat/api/public/profiles/username/${friend.userName}`)
  expect(found.body.text).toBe(friend.id)
  const secret = await secretWith(friend.id)
  const { messageId } = await write(secret, 'سلام')

  const happened = []
  // Notes the events in their order and removes them, except for the answer itself: that stays in
  // the queue, so that `socket.next` below can still take it.
  while (happened.at(-1) !== 'receive.message') {
    await expect.poll(() => socket.events.length, { interval: 1 }).toBeGreaterThan(0)
    happened.push(socket.events[0]?.[0])
    if (happened.at(-1) !== 'receive.message') socket.events.shift()
  }
  const action = 'receive.message.action'
  // The two actions are 'typing' and 'stop'. The message has no time limit, so it is marked as
  // seen by a range.
  expect(happened).toEqual(['delivery.message', 'seen.range', action, action, 'receive.message'])
  const answer = await socket.next('receive.message')
  expect(openBody(secret, JSON.parse(String(answer.value)))).toContain('سلام')
  expect(running.services.residents.read).toMatchObject([{ messageId, senderId: coach.id, text: 'سلام' }])
  // Signing in may print one-time codes. A further line would mean that opening or answering a
  // message had failed.
  expect(printed.filter((line) => !line.startsWith('One-time'))).toEqual([])
})

it('after a restart, answers messages that were sent before it', async () => {
  const { client, secretWith, write } = await signIn()
  const secret = await secretWith(friend.id)
  // The message is marked as seen only after the first pause. The longer pause leaves time to
  // restart while it is still unseen; a seen message would not be answered when the resident comes
  // back.
  running.services.residents.moment = 200
  await write(secret, 'هستی؟')
  await running.services.restart()
  const socket = await connect(running, coach.id, client)
  const answer = await socket.next('receive.message')
  expect(openBody(secret, JSON.parse(String(answer.value)))).toContain('هستی؟')
})

it('reports a message that no client could decrypt', async () => {
  const { socket, write } = await signIn()
  // This is not the secret shared with the friend, so the authentication of the sealed key fails
  // and the text is recorded as null.
  await write(Buffer.alloc(32), 'سلام')
  // The resident answers even an unreadable message. Once the answer is here, the record and the
  // printed line exist as well.
  await socket.next('receive.message')
  expect(running.services.residents.read).toMatchObject([{ text: null }])
  expect(printed.at(-1)).toContain('cannot be opened')
})

it('can be controlled over HTTP', async () => {
  const { client, socket, secretWith } = await signIn()
  const order = (body: object) => client.request('POST', '/local-services/residents', body)
  const messageId = (await order({ do: 'say', to: coach.id, text: 'سلم' })).body
  await order({ do: 'edit', to: coach.id, messageId, text: 'سلام' })
  const { events } = await socket.next('chat.mutations')
  const edit = Array.isArray(events) && events[0]
  expect(openBody(await secretWith(friend.id), JSON.parse(edit.value))).toBe('سلام')

  await order({ do: 'say', to: coach.id, text: 'راز', ttlSeconds: 30, replyTo: messageId })
  // Takes the first message, which is still in the queue, so that the next call returns the timed
  // one.
  await socket.next('receive.message')
  const timed = await socket.next('receive.message')
  // The time limit can be found in `value` without decryption, so it stands outside the encrypted
  // content.
  expect(timed).toMatchObject({ replyStub: { messageId }, value: expect.stringContaining('"ttlSeconds":30') })
  await order({ do: 'delete', to: coach.id, messageId: timed.messageId })
  expect(await socket.next('chat.mutation.timed')).toMatchObject({ timedDeliveryVerified: true })

  await order({ do: 'leave', residentId: friend.id })
  const state = await client.request('POST', '/chat/api/users/state', { userIds: [friend.id] })
  expect(state.body).toMatchObject({ states: [{ isOnline: false }] })
})

it('fills an inbox with thousands of messages in less than 20 seconds', async () => {
  const { socket, secretWith } = await signIn()
  socket.socket.close()
  const started = performance.now()
  // 200 people who write 5000 messages in turn send 25 each. The call is synchronous, so the
  // measured time covers all the work.
  const people = running.services.residents.fillInbox(coach.id, { people: 200, messages: 5000 })
  expect(performance.now() - started).toBeLessThan(20_000)

  const { socket: device } = await signInDevice(running, coach)
  const ask = (request: object) =>
    device.ask('inbox.reconcile.request', { requestId: randomUUID(), ...request }, 'inbox.reconcile.response')
  const window = { operation: 'window', includePreviews: true }
  // The inbox comes in two windows: the cursor of the first leads to the second, which has none.
  const first = await ask({ ...window, cursor: null })
  expect(first).toMatchObject({ hasMore: true, totalConversationCount: 200, scanComplete: false })
  const last = await ask({ ...window, cursor: first.nextCursor })
  expect(last).toMatchObject({ hasMore: false, nextCursor: null, continuationKind: 'activity' })
  const heads = [first, last].flatMap((page) => page.heads)
  // Sets are compared because the order of the conversations does not matter here, only that each
  // writer appears.
  expect(new Set(heads.map((head) => Object(head).withId))).toEqual(new Set(people))

  const remaining = Array.isArray(last.remainingPeers) ? last.remainingPeers.slice(0, 30) : []
  const { conversations } = await ask({ operation: 'previews', peers: remaining })
  const preview = Array.isArray(conversations) && conversations[0]
  // Each new resident has a key pair of their own, so the secret is derived for the writer of this
  // preview.
  const text = openBody(await secretWith(preview.withId), JSON.parse(preview.lastMessage))
  expect(text.length).toBeGreaterThan(0)
})
