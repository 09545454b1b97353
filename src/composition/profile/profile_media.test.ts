import { expect, it, vi } from 'vitest'
import { mediaPhones } from '@/composition/test/media_phone'
import { recordedVoice } from '@/composition/test/recorded_voice'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import type { ProfileMediaCubit } from '@/presentation/features/profile/media/profile_media_cubit'
import { athlete, coach, friend } from '../../../local_services/people/first_people'
import { createProfileMediaCubit } from './profile_holders'

const phones = mediaPhones()
const { take, order, received } = phones

const tune = recordedVoice(4)
const statuses = ({ files }: ProfileMediaCubit) => [...files.state.values()].map((file) => file?.status)

it('a profile shows the media that both have sent each other, and transfers those that are missing', async () => {
  const [mine, hers] = [await take(coach), await take(athlete)]
  await mine.transfer(await mine.store(tune))
  await hers.receive(coach, 'voice')
  const page = createProfileMediaCubit(hers.services.get, coach.id)
  await page.load('voice')
  expect(statuses(page)).toEqual(['waiting'])
  const [id = -1] = page.files.state.keys()
  const heard: string[] = []
  page.files.effects.subscribe((key) => heard.push(key))
  order('GET', 'contents/*', { answer: 'half' })
  await page.files.transfer(id)
  expect([statuses(page), heard]).toEqual([['stopped'], ['errors.network']])
  await page.files.transfer(id)
  expect(page.files.state.get(id)).toMatchObject({ status: 'done', isHere: true, media: { duration: 4 } })

  order('PUT', 'parts/*', { answer: 'silent' })
  const sent = await mine.store(tune, 'b.aac')
  const own = createProfileMediaCubit(mine.services.get, athlete.id)
  await own.load('voice')
  expect(statuses(own)).toEqual(['stopped', 'done'])
  const sending = own.files.transfer(sent)
  await expect.poll(() => received('PUT', '*/parts/*')).toHaveLength(2)
  expect(own.files.state.get(sent)).toMatchObject({ status: 'moving', isHere: true })
  own.files.cancel(sent)
  await sending
  expect(statuses(own)).toEqual(['stopped', 'done'])
  await own.files.transfer(sent)
  await expect.poll(() => statuses(own)).toEqual(['done', 'done'])

  const other = createProfileMediaCubit(mine.services.get, friend.id)
  await other.load('voice')
  expect(other.state.tabs.voice).toEqual({ status: 'loaded', messages: [], hasReachedEnd: true })
})

it('the profile of the user shows the media of all chats, page by page', async () => {
  const [mine] = [await take(coach), await take(athlete)]
  for (let index = 0; index < 26; index++) await mine.store(tune, `${index}.aac`)
  const page = createProfileMediaCubit(mine.services.get, coach.id)
  await Promise.all([page.load('voice'), page.load('voice')])
  const tab = () => page.state.tabs.voice
  expect([tab().messages.length, tab().hasReachedEnd]).toEqual([24, false])
  await page.load('voice')
  expect([new Set(tab().messages).size, tab().hasReachedEnd]).toEqual([26, true])
})

it('a profile shows new media, and removes deleted ones, at once', async () => {
  const [mine] = [await take(coach), await take(athlete)]
  const pages = [coach, athlete].map(({ id }) => createProfileMediaCubit(mine.services.get, id))
  for (const page of pages) await page.load('voice')
  const shown = () => pages.map(({ state, files }) => [state.tabs.voice.messages.length, files.state.size])
  await mine.store(tune)
  await expect.poll(shown).toEqual([
    [1, 1],
    [1, 1],
  ])
  const conversation = { accountId: coach.id, peerId: athlete.id }
  await mine.services.get(PrivateMessageRepository).deleteMessagesBeforeForChat(conversation, Infinity)
  await expect.poll(shown).toEqual([
    [0, 0],
    [0, 0],
  ])
})

it('a timed message disappears from the profile when its time is over, which starts when it is revealed', async () => {
  const [mine, hers] = [await take(coach), await take(athlete)]
  await mine.transfer(await mine.store(tune, 'a.aac', { type: 'voice' }, 1))
  await hers.receive(coach, 'voice')
  const pages = [
    createProfileMediaCubit(mine.services.get, athlete.id),
    createProfileMediaCubit(hers.services.get, coach.id),
  ] as const
  for (const page of pages) {
    await page.load('voice')
    const [shown] = page.state.tabs.voice.messages
    if (!shown) throw new Error('Nothing is shown.')
    expect(page.canBeSeen(shown.message)).toBe(false)
    await page.reveal(shown.message)
    expect(page.state.tabs.voice.messages.map(({ message }) => page.canBeSeen(message))).toEqual([true])
  }
  // The peer has revealed the message, so it disappears on both phones.
  await expect
    .poll(() => pages.map(({ state, files }) => [state.tabs.voice.messages.length, files.state.size]))
    .toEqual([
      [0, 0],
      [0, 0],
    ])
})

it('a message whose key cannot be fetched yet is not damaged, and opens later', async () => {
  const [mine, hers] = [await take(coach), await take(athlete)]
  await mine.transfer(await mine.store(tune))
  const keyPath = `/security/api/v1/UserIdentity/PublicKey/${coach.id}`
  phones.services.faults.order({ method: 'GET', path: keyPath, answer: { status: 503 }, times: 1_000 })
  await hers.receive(coach, 'voice')
  vi.useFakeTimers({ shouldAdvanceTime: true, toFake: ['setTimeout', 'clearTimeout'] })
  const page = createProfileMediaCubit(hers.services.get, coach.id)
  await page.load('voice')
  expect([page.state.tabs.voice.messages.length, statuses(page)]).toEqual([1, []])
  phones.services.faults.clear()
  await vi.advanceTimersByTimeAsync(5_000)
  await expect.poll(() => statuses(page)).toEqual(['waiting'])

  // No key opens this one, so the service is not asked again and again.
  await hers.device.database.run("UPDATE private_messages SET value=json_set(value,'$.content','AAAA')")
  const damaged = createProfileMediaCubit(hers.services.get, coach.id)
  await damaged.load('voice')
  expect([...damaged.files.state.values()]).toEqual([null])
  const asked = received('GET', keyPath).length
  await vi.advanceTimersByTimeAsync(600_000)
  vi.useRealTimers()
  expect(received('GET', keyPath)).toHaveLength(asked)
})

it.each([401, 403, 404])(
  'a message whose key is refused with status %i counts as damaged',
  async (status) => {
    const [mine, hers] = [await take(coach), await take(athlete)]
    await mine.transfer(await mine.store(tune))
    const path = `/security/api/v1/UserIdentity/PublicKey/${coach.id}`
    phones.services.faults.order({ method: 'GET', path, answer: { status }, times: 1_000 })
    await hers.receive(coach, 'voice')
    const page = createProfileMediaCubit(hers.services.get, coach.id)
    await page.load('voice')
    expect([...page.files.state.values()]).toEqual([null])
  },
)
