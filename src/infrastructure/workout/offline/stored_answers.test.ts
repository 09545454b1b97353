import { firstValueFrom, Subject } from 'rxjs'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import { DefaultGuard } from '@/core/errors/default_guard'
import { ForbiddenException, NetworkException } from '@/core/exceptions/server_exception'
import { type JsonRecord, object, text } from '@/core/json/json_reader'
import { StoredAnswers } from './stored_answers'

const readName = object((field) => field('name', text))
let stored: JsonRecord | null
const answers = new StoredAnswers(
  {
    get: async () => stored,
    save: async (_account, _key, value) => {
      stored = value
    },
  },
  new DefaultGuard({ capture: () => undefined }),
)
const read = (ask: () => Promise<JsonRecord>) =>
  AccountContext.run('me', () => answers.read(['key'], ask, readName))

beforeEach(() => {
  stored = { name: 'stored' }
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

it('answers the stored copy without a network only', async () => {
  const offline = () => Promise.reject(new NetworkException('network_error'))
  expect(await read(offline)).toBe('stored')
  await expect(read(() => Promise.reject(new ForbiddenException()))).rejects.toThrow('forbidden')
  await expect(read(async () => ({ name: 7 }))).rejects.toThrow('name')
  expect(await read(offline)).toBe('stored')
  stored = null
  await expect(read(offline)).rejects.toThrow('network_error')
})

it('does not wait for a weak network, unless there is nothing else, and stores what comes late', async () => {
  const late = new Subject<JsonRecord>()
  const first = read(() => firstValueFrom(late))
  await vi.advanceTimersByTimeAsync(5000)
  expect(await first).toBe('stored')

  stored = null
  const second = read(() => firstValueFrom(late))
  await vi.advanceTimersByTimeAsync(5000)
  late.next({ name: 'late' })
  expect(await second).toBe('late')
  expect(stored).toEqual({ name: 'late' })
})
