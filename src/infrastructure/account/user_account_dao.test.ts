import { expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { UserAccountDao } from './user_account_dao'

it('UserAccountDao keeps one mobile number for each account', async () => {
  const accounts = new UserAccountDao(openMemoryAppDatabase())
  const id = 'a'.repeat(36)
  await accounts.addOrUpdate(id, '9120000000')
  await accounts.addOrUpdate(id, '9121111111')
  await expect(accounts.addOrUpdate(id, '9121')).rejects.toMatchObject({ reason: 'invalid_data' })
  expect(await accounts.getAll()).toEqual([{ user_id: id, mobile_number: '9121111111' }])
  expect(await accounts.deleteById(id)).toBe(1)
  expect(await accounts.getAll()).toEqual([])
})
