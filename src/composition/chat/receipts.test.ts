import { beforeEach, expect, it, vi } from 'vitest'
import { DeletePrivateMessageUseCase } from '@/application/chat/messages/delete_private_message_use_case'
import { SendPrivateMessageSeenUseCase } from '@/application/chat/messages/send_private_message_seen_use_case'
import { type ConnectedPhone, connectedPhones } from '@/composition/test/connected_phones'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { SeenReceiptRepository } from '@/domain/chat/messages/seen_receipt_repository'
import { coach, friend } from '../../../local_services/people/first_people'

const phones = connectedPhones()
let phone: ConnectedPhone

beforeEach(async () => {
  phone = await phones.take()
})

/** Lets the friend write, and returns the id of the message once it has arrived. */
async function receive(text: string, ttlSeconds?: number): Promise<string> {
  const messageId = phones.services.residents.say(coach.id, text, { ttlSeconds })
  const find = () => phone.get(PrivateMessageRepository).findByMessageId(coach.id, messageId)
  await expect.poll(find).not.toBeNull()
  return messageId
}

const see = (messageId: string) =>
  phone.get(SendPrivateMessageSeenUseCase).call(coach.id, { senderId: friend.id, messageId })

const pushed = (event: string) => phones.services.received.find('PUSH', event).map(({ body }) => body)

async function owed() {
  const receipts = phone.get(SeenReceiptRepository)
  const ranges = await receipts.pendingOrdinarySeen(coach.id)
  const seen = await receipts.pendingTimedSeen(coach.id)
  return [ranges.length, seen.length, (await receipts.pendingDeliveries(coach.id)).length]
}

/** Waits until all receipts are sent. Advances the clock meanwhile, because failed ones are retried after a pause. */
const tellsAllInTheEnd = () =>
  expect
    .poll(
      async () => {
        vi.advanceTimersByTime(60_000)
        return owed()
      },
      { interval: 3_000, timeout: 50_000 },
    )
    .toEqual([0, 0, 0])

it('sends delivery and read receipts, even if the phone was switched off in between', async () => {
  const ordinary = await receive('سلام')
  const timed = await receive('زود می‌رود', 30)
  const delivered = { deliveredMessages: [{ messageId: timed, senderUserId: friend.id }], isRead: false }
  await expect.poll(() => pushed('sync.delivery.messages.update')).toEqual([delivered])
  await expect.poll(owed).toEqual([0, 0, 0])

  phone.device.connectivity.setOnline(false)
  await see(ordinary)
  await see(timed)
  phone = await phones.restart(phone)
  expect([await owed(), pushed('seen.range'), pushed('seen.message')]).toEqual([[1, 1, 0], [], []])
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(owed).toEqual([0, 0, 0])
  const range = { peerUserId: friend.id, fromMessageId: ordinary, toMessageId: ordinary }
  expect(pushed('seen.range')).toEqual([range])
  expect(pushed('seen.message')).toEqual([{ messageIds: [timed], senderUserId: friend.id }])
})

it('sends the other receipts after one was refused, and waits as long as a busy service demands', async () => {
  const refuse = (reason: string) =>
    phones.services.faults.order({
      method: 'PUSH',
      path: 'seen.range',
      answer: { status: 409, body: { reason, retryAfterMs: 300 } },
    })
  refuse('seen_range_too_large')
  await see(await receive('1'))
  await expect.poll(() => pushed('seen.range')).toHaveLength(1)
  refuse('busy')
  await see(await receive('2'))
  await expect.poll(() => pushed('seen.range')).toHaveLength(3)
  // The refused receipt stays in the database, but is not sent again and again.
  await expect.poll(owed).toEqual([1, 0, 0])
  await see(await receive('3'))
  await expect.poll(() => pushed('seen.range')).toHaveLength(4)
  await expect.poll(owed).toEqual([1, 0, 0])
})

it('sends receipts again that were lost with a connection, or refused for the moment', async () => {
  const { faults } = phones.services
  const [ordinary, timed] = [await receive('سلام'), await receive('زود می‌رود', 30)]
  await expect.poll(owed).toEqual([0, 0, 0])
  phone.device.connectivity.setOnline(false)
  await see(ordinary)
  await see(timed)
  faults.order({ method: 'PUSH', path: 'seen.range', answer: 'refused' })
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => pushed('seen.message')).toHaveLength(1)
  await tellsAllInTheEnd()

  faults.order({
    method: 'PUSH',
    path: 'seen.range',
    answer: { status: 409, body: { reason: 'push_failed' } },
  })
  await see(await receive('2'))
  await expect.poll(owed).toEqual([1, 0, 0])
  await tellsAllInTheEnd()
})

it('sends a receipt even if a hundred others were refused before', async () => {
  const { faults } = phones.services
  const refused = { status: 409, body: { reason: 'seen_range_too_large' } }
  const ids: string[] = []
  for (let n = 0; n < 101; n++) ids.push(await receive(`${n}`))
  faults.order({ method: 'PUSH', path: 'seen.range', answer: refused, times: 100 })
  for (const id of ids) await see(id)
  await expect.poll(() => pushed('seen.range')).toHaveLength(101)
  await expect.poll(owed).toEqual([100, 0, 0])
})

it('sends the read receipt of a timed message even if the message was deleted while offline', async () => {
  const timed = await receive('زود می‌رود', 30)
  await expect.poll(owed).toEqual([0, 0, 0])
  phone.device.connectivity.setOnline(false)
  await see(timed)
  const message = await phone.get(PrivateMessageRepository).findByMessageId(coach.id, timed)
  await phone.get(DeletePrivateMessageUseCase).call(coach.id, { localId: message?.id ?? 0 })
  expect(await owed()).toEqual([0, 1, 0])
  phone.device.connectivity.setOnline(true)
  vi.advanceTimersByTime(1_500)
  await expect.poll(() => pushed('seen.message')).toEqual([{ messageIds: [timed], senderUserId: friend.id }])
})
