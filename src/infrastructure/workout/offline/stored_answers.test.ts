import { firstValueFrom, Subject } from 'rxjs'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import { DefaultGuard } from '@/core/errors/default_guard'
import { NetworkFailure } from '@/core/errors/failure'
import { awaitLater, failed, success } from '@/core/errors/result'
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
    change: async (_account, key, change) => {
      stored = change(stored ? [{ key, value: stored }] : [])[0]?.value ?? stored
    },
  },
  new DefaultGuard({ capture: () => undefined }),
)
const read = (ask: () => Promise<JsonRecord>) =>
  AccountContext.run('me', () => answers.read('test', [['key'], ask, readName], async (name) => name))

beforeEach(() => {
  stored = { name: 'stored' }
  vi.useFakeTimers()
})
afterEach(() => void vi.useRealTimers())

it('returns the stored answer if there is no network, but not after a refusal', async () => {
  const offline = () => Promise.reject(new NetworkException('network_error'))
  expect(await read(offline)).toEqual(success('stored'))
  expect(await read(() => Promise.reject(new ForbiddenException()))).toMatchObject({ ok: false })
  expect(await read(async () => ({ name: 7 }))).toMatchObject({ ok: false })
  expect(await read(offline)).toEqual(success('stored'))
  stored = null
  expect(await read(offline)).toEqual(failed(expect.any(NetworkFailure)))
})

it('does not wait for a slow network if an answer is stored, and returns the late answer afterwards', async () => {
  const late = new Subject<JsonRecord>()
  const first = read(() => firstValueFrom(late))
  await vi.advanceTimersByTimeAsync(1000)
  const told = await first
  expect(told).toMatchObject({ value: 'stored' })
  late.next({ name: 'late' })
  expect(await awaitLater(told)).toEqual(success('late'))
  expect(stored).toEqual({ name: 'late' })

  stored = null
  const second = read(() => firstValueFrom(late))
  await vi.advanceTimersByTimeAsync(1000)
  late.next({ name: 'later' })
  expect(await second).toEqual(success('later'))
})

it('keeps the answer to the latest request, even if an earlier request is answered after it', async () => {
  const [old, latest] = [new Subject<JsonRecord>(), new Subject<JsonRecord>()]
  const told = [read(() => firstValueFrom(old)), read(() => firstValueFrom(latest))]
  latest.next({ name: 'paid' })
  await told[1]
  old.next({ name: 'unpaid' })
  expect(await told[0]).toEqual(success('unpaid'))
  expect(stored).toEqual({ name: 'paid' })
})

it('does not let an answer from before a change replace the changed one', async () => {
  const old = new Subject<JsonRecord>()
  const told = read(() => firstValueFrom(old))
  await AccountContext.run('me', () =>
    answers.amend('key', (found) => found.map(({ key }) => ({ key, value: { name: 'changed' } }))),
  )
  old.next({ name: 'old' })
  await told
  expect(stored).toEqual({ name: 'changed' })
})
