import { expect, it } from 'vitest'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DeleteAccountUseCase } from '@/application/account/delete_account_use_case'
import { DeletedAccounts } from '@/application/account/deleted_accounts'
import { UnsentWords } from '@/application/chat/messages/unsent_words'
import { content, folderOf, MediaPhone, mediaPhones } from '@/composition/test/media_phone'
import { memoryDevice } from '@/composition/test/memory_device'
import { AccountRepository } from '@/domain/account/account_repository'
import { athlete, coach, friend } from '../../../local_services/people/first_people'

const phones = mediaPhones()
const mina = { ...friend, mobile: '' }

it('removes all data of a deleted account, except what another account on the phone still uses', async () => {
  const device = memoryDevice()
  const { database, files, preferences, storage } = device
  const { residents } = phones.services
  const first = await phones.take(coach, device)
  first.end()
  const hers = await phones.take(athlete, device)
  const mine = new MediaPhone(coach, device, hers.services)
  const get = hers.services.get.bind(hers.services)
  // An account is connected only after it has been on screen once.
  await get(AuthStateManager).switchAccount(coach.id)

  for (const phone of [mine, hers]) {
    const { id } = phone.person
    const about = { duration: 3 }
    const voice = { type: 'voice', content, fileName: 'a.wav', mimeType: 'audio/wav', about } as const
    residents.send(id, voice)
    expect(await phone.transfer((await phone.receive(mina, 'voice')).id)).toBeUndefined()
    get(UnsentWords).of({ accountId: id, peerId: friend.id }).write('half a word')
  }
  const [, kept = ''] = await files.list(folderOf(mina, 'voice'))
  expect(await mine.transfer(await mine.store(content, 'shared.aac'))).toBeUndefined()
  expect(await hers.transfer((await hers.receive(coach, 'voice')).id)).toBeUndefined()
  await files.write(`${folderOf(coach, 'voice')}/own.aac`, content)
  await files.write(`users/workout/${coach.id}/measured`, content)

  const otpToken = await mine.ask(() => get(AccountRepository).requestDeleteAccountOtp())
  const deletion = new DeleteAccountUseCase(get(AccountRepository), get(DeletedAccounts))
  const code = String(phones.services.lastCode(coach.mobile))
  expect(await deletion.call(coach.id, { code, otpToken: String(otpToken) })).toMatchObject({ ok: true })

  const rowsOf = async (id: string) => {
    const tables = await database.all<{ name: string }>("SELECT name FROM sqlite_master WHERE type='table'")
    const found = await Promise.all(
      tables.map(async ({ name }) => {
        const rows = await database.all<Record<string, unknown>>(`SELECT * FROM ${name}`)
        return rows.some((row) => row.account_id === id || row.user_account_id === id) ? name : []
      }),
    )
    return found.flat()
  }
  const keysOf = async (id: string) =>
    (await storage.keys('')).filter((key) => key.split(/[/_]/).find((part) => part.length === 36) === id)
  const left = { rows: await rowsOf(coach.id), keys: await keysOf(coach.id) }
  expect(left).toEqual({ rows: [], keys: [] })
  expect(preferences.keys().filter((key) => key.includes(coach.id))).toEqual([`deleted_account_${coach.id}`])
  expect(await files.list(folderOf(mina, 'voice'))).toEqual([kept])
  expect(await files.list(folderOf(coach, 'voice'))).toEqual(['shared.aac'])
  expect(await files.list(`users/workout`)).toEqual([])
  expect(await rowsOf(athlete.id)).toContain('private_messages')
  expect((await keysOf(athlete.id)).join()).toContain(`peer_${coach.id}`)
  const received = await hers.receive(coach, 'voice')
  expect(await hers.open(received, `${folderOf(coach, 'voice')}/shared.aac`)).toEqual(content)

  hers.end()
  await phones.take(athlete, device)
  await expect.poll(() => preferences.keys().filter((key) => key.includes(coach.id))).toEqual([])
})
