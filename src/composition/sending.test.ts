/*
 * Tests how private messages go out, from a composed phone with the coach signed in to local
 * services that can be told to misbehave. Messages pass through the real use case, and a
 * subscription to the socket session writes the confirmations back to the repository. The checks
 * then compare both ends: the texts that the residents have read, and the status that the phone
 * has stored.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { SocketAuthCoordinator } from '@/application/abstractions/socket/socket_auth_coordinator'
import { IncomingEventMapper } from '@/application/services/dispatcher/incoming_event_mapper'
import { SocketSessionManager } from '@/application/services/socket/socket_session_manager'
import {
  type SendPrivateMessageParams,
  SendPrivateMessageUseCase,
} from '@/application/use_cases/private_message/send_private_message_use_case'
import { AccountContext } from '@/core/context/account_context'
import { plainPayload } from '@/domain/entities/private_messages/payload_message'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import { OutboundMessageRepository } from '@/domain/repositories/outbound_message_repository'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import type { FaultOrder } from '../../local_services/frame/faults'
import { athlete, coach, friend } from '../../local_services/people/first_people'
import { type RunningLocalServices, startLocalServices } from '../../local_services/start_local_services'
import { signedInPhone } from './signed_in_phone'
import { StartupTasks } from './startup_tasks'

let running: RunningLocalServices
let services: ServiceLocator

beforeEach(async () => {
  running = await startLocalServices({ print: () => {} })
  running.services.residents.letters.register(athlete.id)
  vi.stubGlobal('location', { origin: running.origin })
  vi.stubGlobal('WebSocket', NodeWebSocket)
  // The fake clock also runs along with real time, so retries and timeouts go on while a test
  // waits, and a test can still jump ahead by seconds.
  vi.useFakeTimers({
    shouldAdvanceTime: true,
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'],
  })
  ;({ services } = await signedInPhone(running, coach))
  // Subscribes before the startup tasks run, so that no early confirmation goes unheard.
  followConnection()
  services.get(StartupTasks).runAfterFirstFrame()
})

afterEach(async () => {
  // Retires the account while the server still runs, so that the client does not meet a connection
  // that drops under it.
  services.get(SocketAuthCoordinator).retireAccount(coach.id)
  vi.useRealTimers()
  vi.unstubAllGlobals()
  await running.close()
})

/** Takes the service's confirmations. */
function followConnection() {
  // The session lookup takes no account id: it depends on the account of the context, so it has to
  // happen inside this call.
  AccountContext.run(coach.id, () => {
    const session = services.get(SocketSessionManager).getOrCreateSession()
    session.incomingEvents.subscribe((event) => {
      const ack = IncomingEventMapper.from(event)
      if (ack?.kind !== 'sendSuccess') return
      // The service returns the phone's local id as the key. The fields are renamed here to the
      // names that the repository expects.
      const { key: localId, dateTime: sentAt, receiverUserId: receiverId } = ack
      void services
        .get(OutboundMessageRepository)
        .confirmSendAck({ ...ack, accountId: coach.id, localId, sentAt, receiverId })
    })
  })
}

/**
 * Returns as soon as the use case accepts the message, which says nothing yet about the service's
 * answer. The given params come last in the call, so they override the receiver, payload or type.
 */
async function send(
  text: string,
  params: Partial<SendPrivateMessageParams> = {},
  ttl?: number,
): Promise<PrivateMessage> {
  const payload = { ...plainPayload(text, ttl), encryptionType: 'e2ee' } as const
  const sent = await services
    .get(SendPrivateMessageUseCase)
    .call(coach.id, { receiverId: friend.id, payload, type: 'text', ...params })
  if (!sent.ok) throw new Error(String(sent.failure))
  return sent.value
}

/**
 * Reads the repository anew, because the object that was returned on sending keeps its old status.
 */
const statusOf = async ({ id }: PrivateMessage) =>
  (await services.get(PrivateMessageRepository).findByLocalId(id ?? 0))?.status
const heard = () => running.services.residents.read.map(({ text }) => text)

/** What Mina and the phone know of each message in the end. */
const outcome = async (messages: readonly PrivateMessage[]) => [
  heard(),
  await Promise.all(messages.map(statusOf)),
]

const order = (answer: FaultOrder['answer'], event = 'send.message', method = 'PUSH') =>
  running.services.faults.order({ method, path: event, answer })

it('sends what a peer can read: a text, a timed one and a reply', async () => {
  const text = await send('سلام')
  await expect.poll(() => statusOf(text)).toBe('sentSuccess')
  // A reply names the service's message id, not the local one. It is read after the status has
  // become sentSuccess, since the copy returned by the send was made before the confirmation.
  const { messageId } = (await services.get(PrivateMessageRepository).findByLocalId(text.id ?? 0)) ?? {}
  await send('زود می‌رود', {}, 30)
  await send('پاسخ', { replyToMessageId: messageId })
  await expect
    .poll(() => running.services.residents.read)
    .toMatchObject([
      { text: 'سلام', quote: null },
      { text: 'زود می‌رود', quote: null },
      { text: 'پاسخ', quote: 'سلام' },
    ])
})

// Each row holds the answer to message 1, the texts heard in the end and the final status of
// message 1. After 'lost', the peer has heard 1 though the phone has no confirmation, so sending
// again would make it heard twice. A plain 409 ends as failed, but the same push_failed with an
// unknown outcome stays at sentToServer.
it.each<[FaultOrder['answer'], heard: string[], first: string]>([
  ['refused', ['2', '3'], 'sentToServer'],
  ['nonsense', ['2', '3'], 'sentToServer'],
  ['silent', ['2', '3'], 'sentToServer'],
  ['lost', ['1', '2', '3'], 'sentToServer'],
  [{ status: 409, body: { reason: 'busy', retryAfterMs: 5_000 } }, ['2', '3'], 'failed'],
  [{ status: 409, body: { reason: 'push_failed' } }, ['2', '3'], 'failed'],
  [{ status: 409, body: { reason: 'push_failed', outcome: 'unknown' } }, ['2', '3'], 'sentToServer'],
])('sends nothing twice and goes on when the service answers %o', async (answer, words, first) => {
  // Must be ordered before the first send, so that the fault meets message 1 while 2 and 3 get
  // normal answers.
  order(answer)
  const messages = [await send('1'), await send('2'), await send('3')]
  // So long a phone waits for the answer, or for the end of a pause.
  await vi.advanceTimersByTimeAsync(answer === 'silent' ? 10_000 : 5_000)
  // For 'refused' this waits for 2 and 3 to be heard, with the statuses sentToServer, sentSuccess
  // and sentSuccess.
  await expect.poll(() => outcome(messages)).toEqual([words, [first, 'sentSuccess', 'sentSuccess']])
})
