import { beforeEach, expect, it, vi } from 'vitest'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { EncryptMessageUseCase } from '@/application/chat/encryption/encrypt_message_use_case'
import { keysOf } from '@/application/chat/encryption/message_keys'
import { SyncKeyVersionsUseCase } from '@/application/chat/encryption/sync_key_versions_use_case'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { ChangeE2EEKeyUseCase } from '@/application/keys/change_e2ee_key_use_case'
import { RecoverOrResetIdentityUseCase } from '@/application/keys/recover_or_reset_identity_use_case'
import { runningServices } from '@/composition/test/running_services'
import { signedInPhone } from '@/composition/test/signed_in_phone'
import {
  type PayloadMessage,
  parsePayload,
  payloadToJsonText,
  plainPayload,
} from '@/domain/chat/messages/payload_message'
import { createPrivateMessage } from '@/domain/chat/messages/private_message'
import { createReplyStub } from '@/domain/chat/messages/reply_message_stub'
import { IdentityRecoveryRequiredDomainEvent } from '@/domain/keys/identity_recovery_required_domain_event'
import { pendingRecoverySettingKey } from '@/domain/settings/user_setting_keys'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { messageId } from '@/domain/test/sample_ids'
import { argon2idJob } from '@/infrastructure/keys/crypto/argon2id_job'
import { openEnvelopesJob } from '@/infrastructure/keys/crypto/open_envelopes_job'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { inlineWorker } from '@/platform/workers/inline_worker'
import { athlete, coach, friend } from '../../../local_services/people/first_people'

const conversation = { accountId: coach.id, peerId: friend.id }
const pair = { residentId: friend.id, peerId: coach.id }

const running = runningServices()
let services: ServiceLocator
let workers: number

beforeEach(async () => {
  workers = 0
  vi.stubGlobal('Worker', function start() {
    workers++
    return inlineWorker([argon2idJob, openEnvelopesJob])
  })
  ;({ services } = await signedInPhone(running, coach))
})

const letters = () => running.services.residents.letters
const received = (text: string) => parsePayload(letters().write(pair, text))

/** A message that was encrypted for somebody else, so that no key of the coach decrypts it. */
function receivedByOther(): PayloadMessage {
  letters().register(athlete.id)
  return parsePayload(letters().write({ residentId: friend.id, peerId: athlete.id }, 'private'))
}

async function seal(text: string): Promise<PayloadMessage> {
  const keys = { peerUserId: friend.id, myKeyVersion: null, peerKeyVersion: null }
  const sealed = await services
    .get(EncryptMessageUseCase)
    .call(coach.id, { payload: plainPayload(text), keys })
  if (!sealed.ok) throw new Error(String(sealed.failure))
  return sealed.value
}

function message(senderId: string, payload: PayloadMessage, quoted: PayloadMessage | null = null) {
  const stub = { messageId: messageId(1), senderId: coach.id, sendDateTime: 1, messageType: 'text' } as const
  return createPrivateMessage({
    userAccountId: coach.id,
    messageId: messageId(2),
    senderId,
    receiverId: senderId === coach.id ? friend.id : coach.id,
    type: 'text',
    payload,
    sentAt: 1,
    status: 'sentSuccess',
    replyStub: quoted && createReplyStub({ ...stub, value: quoted }),
  })
}

async function open(...messages: ReturnType<typeof message>[]) {
  const results = await services.get(DecryptMessageListUseCase).call(messages)
  return results.map(({ status, message: { payload, replyStub }, quoteStatus }) => {
    const quote = replyStub && [quoteStatus, replyStub.value?.content]
    return [status, payload.content, ...(quote ?? [])]
  })
}

const changeKey = () => services.get(ChangeE2EEKeyUseCase).call(coach.id, { password: 'blue horse 7' })

it('encrypts messages that the peer can read, and decrypts the messages of both people', async () => {
  const sealed = await seal('سلام 👋')
  expect(letters().read(pair, coach.id, payloadToJsonText(sealed))).toBe('سلام 👋')
  expect(await open(message(coach.id, sealed), message(friend.id, received('علیک')))).toEqual([
    ['success', 'سلام 👋'],
    ['success', 'علیک'],
  ])
})

it('decrypts a quote with the keys of its own time, after a change of key', async () => {
  const old = await seal('before')
  await changeKey()
  const answer = received('after')
  expect([old.senderKeyVersion, answer.targetKeyVersion]).toEqual([1, 2])
  expect(await open(message(friend.id, answer, old))).toEqual([['success', 'after', 'success', 'before']])
})

it('returns a status for each message, and continues after one that cannot be decrypted', async () => {
  const good = await seal('good')
  const [start, end] = [good.content.slice(0, -4), good.content.slice(-4)]
  const altered = { ...good, content: `${start}${end === 'AAAA' ? 'BBBB' : 'AAAA'}` }
  const ofOthers = receivedByOther()
  const results = await open(
    message(coach.id, altered),
    message(coach.id, { ...good, encryptedMessageKey: null }),
    message(friend.id, ofOthers),
    message(friend.id, { ...received('lost'), targetKeyVersion: 7 }, altered),
    message(friend.id, plainPayload('open')),
    message(coach.id, good),
  )
  expect(results.map(([status, , quoteStatus]) => [status, quoteStatus])).toEqual([
    ['corrupted', undefined],
    ['corrupted', undefined],
    ['keyMismatch', undefined],
    ['success', 'corrupted'],
    ['success', undefined],
    ['success', undefined],
  ])
})

it('decrypts more than 64 messages in a worker', async () => {
  const one = message(friend.id, received('one'))
  const many = (count: number) =>
    Array.from({ length: count }, () => ({ ...one, payload: { ...one.payload } }))
  expect((await open(...many(64))).filter(([status]) => status === 'success')).toHaveLength(64)
  expect(workers).toBe(0)
  expect((await open(...many(65))).filter(([status]) => status === 'success')).toHaveLength(65)
  expect(workers).toBe(1)
})

it('asks only once whether a peer has a newer key', async () => {
  const ofOthers = receivedByOther()
  const asked = () => running.services.received.find('GET', '*/UserIdentity/PublicKey/*').length
  await seal('with the newest key')
  const before = asked()
  await Promise.all([1, 2].map(() => open(message(friend.id, ofOthers))))
  await open(message(friend.id, ofOthers))
  expect(asked()).toBe(before + 1)
})

it('notices that another device has changed the key of the account', async () => {
  const other = await signedInPhone(running, coach)
  await other.services
    .get(RecoverOrResetIdentityUseCase)
    .call(coach.id, { action: 'reset', password: 'blue horse 7', lossConfirmed: true })
  const news: unknown[] = []
  services
    .get(DomainEventStream)
    .on(IdentityRecoveryRequiredDomainEvent)
    .subscribe((event) => news.push(event.forUserId))
  const sync = (payload: PayloadMessage) =>
    services.get(SyncKeyVersionsUseCase).call(coach.id, keysOf(conversation, friend.id, payload))
  await sync({ ...received('claims too much'), targetKeyVersion: 99 })
  await sync(received('sealed for the new key'))
  await sync(received('again'))
  await expect.poll(() => news).toEqual([coach.id])
  const key = pendingRecoverySettingKey
  expect(await services.get(UserSettingRepository).get({ accountId: coach.id, key })).toMatchObject({
    value: { value: '{"remoteKeyVersion":2,"localKeyVersion":1}' },
  })
})
