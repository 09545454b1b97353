import { describe, expect, it } from 'vitest'
import { KeyValueDatabase } from '@/platform/indexed_db/key_value_database'
import { SealedStorage } from './sealed_storage'

function stored(name: string) {
  return new KeyValueDatabase(name, ['keys', 'values'])
}

describe('SealedStorage', () => {
  it('returns the values after the database is opened again, and stores them encrypted', async () => {
    const name = crypto.randomUUID()
    await new SealedStorage(name).writeAll({ access_1: 'secret-text', access_2: '\uFEFFسلام', other: '' })
    const reopened = new SealedStorage(name)
    expect(await reopened.readAll(['access_1', 'access_2', 'other', 'missing'])).toEqual({
      access_1: 'secret-text',
      access_2: '\uFEFFسلام',
      other: '',
      missing: null,
    })
    await reopened.writeAll({ access_1: null, access_3: 'c' })
    expect(await reopened.keys('access_')).toEqual(['access_2', 'access_3'])

    const [key, value] = await stored(name).transaction('readonly', (store) => {
      const requests = [store('keys').get('sealing_key'), store('values').get('access_3')]
      return () => requests.map((request) => request.result)
    })
    await expect(crypto.subtle.exportKey('raw', key)).rejects.toThrow()
    expect(new Uint8Array(value.box)).toHaveLength(1 + 16)
  })

  it('uses the same encryption key for writers that start at the same time', async () => {
    const name = crypto.randomUUID()
    await Promise.all([new SealedStorage(name).write('a', '1'), new SealedStorage(name).write('b', '2')])
    expect(await new SealedStorage(name).readAll(['a', 'b'])).toEqual({ a: '1', b: '2' })
  })

  it('refuses a value whose encryption key is lost, until it is written again', async () => {
    const name = crypto.randomUUID()
    const storage = new SealedStorage(name)
    await storage.writeAll({ token: 'old', identity: 'old' })
    await stored(name).transaction('readwrite', (store) => {
      store('keys').clear()
      return () => {}
    })
    await expect(storage.read('token')).rejects.toMatchObject({ reason: 'unreadable' })
    await storage.write('token', 'new')
    expect(await storage.read('token')).toBe('new')
    await expect(storage.readAll(['token', 'identity'])).rejects.toMatchObject({ reason: 'unreadable' })
    expect(await storage.readIntact(['token', 'identity'])).toEqual({ token: 'new', identity: null })
  })

  it('returns the values that it has read in advance, until something is written', async () => {
    const name = crypto.randomUUID()
    await new SealedStorage(name).writeAll({ access_1: 'old', identity: 'x' })
    const storage = new SealedStorage(name)
    await storage.readEarly()
    // In the application there is no second writer. Here it shows that the values come from the early reading.
    await new SealedStorage(name).write('access_1', 'foreign')
    expect(await storage.readAll(['access_1', 'missing'])).toEqual({ access_1: 'old', missing: null })
    expect(await storage.keys('access_')).toEqual(['access_1'])
    await storage.write('identity', 'y')
    expect(await storage.readAll(['access_1', 'identity'])).toEqual({ access_1: 'foreign', identity: 'y' })

    const late = storage.readEarly()
    await storage.write('access_1', 'new')
    await late
    expect(await storage.read('access_1')).toBe('new')
  })

  it('refuses a value that was moved to another name', async () => {
    const name = crypto.randomUUID()
    const storage = new SealedStorage(name)
    await storage.writeAll({ mine: 'a', yours: 'b' })
    await stored(name).transaction('readwrite', (store) => {
      const value = store('values').get('yours')
      value.onsuccess = () => store('values').put(value.result, 'mine')
      return () => {}
    })
    await expect(storage.read('mine')).rejects.toMatchObject({ reason: 'unreadable' })
  })
})
