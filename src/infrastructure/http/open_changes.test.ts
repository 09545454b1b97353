import { beforeEach, expect, it, vi } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import {
  NetworkException,
  type ServerException,
  UnansweredException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import type { JsonRecord } from '@/core/json/json_reader'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { OpenChanges } from './open_changes'

/** A library that takes each name once, and a line on which single requests go wrong. */
const library: string[] = []
const faults: ('lost' | 'refused' | null)[] = []
let settings: UserSettingDao

beforeEach(() => {
  settings = new UserSettingDao(openMemoryAppDatabase())
  library.length = 0
  faults.length = 0
})

async function request<T>(work: () => T, noAnswer: ServerException = new UnansweredException()): Promise<T> {
  const fault = faults.shift()
  if (fault === 'refused') throw noAnswer
  const answer = work()
  if (fault === 'lost') throw noAnswer
  return answer
}

/** As somebody whose application may have ended since the last time. */
const save = (name: string, { corrects = false } = {}) =>
  AccountContext.run('me', () =>
    new OpenChanges(settings).settle({
      name: 'book',
      wanted: { name },
      send: () =>
        request(() => {
          if (library.includes(name)) throw new ValidationException('taken')
          library.push(name)
          return name
        }),
      find: (wanted) =>
        request(() => {
          const answer = library.find((one) => one === wanted.name)
          return answer ? { answer } : null
        }, new NetworkException('no_internet')),
      ...(corrects && {
        correct: (found: string) =>
          request(() => {
            library.splice(library.indexOf(found), 1, name)
            return name
          }),
      }),
    }),
  )

const outcome = (saved: Promise<string>) =>
  saved.then(
    () => 'done',
    (error: ServerException) => error.code,
  )

it.each<{ line: typeof faults; told: string; next?: [name: string, told: string]; library: string[] }>([
  { line: ['lost'], told: 'done', library: ['A'] },
  { line: ['refused'], told: 'connection_error', next: ['A', 'done'], library: ['A'] },
  { line: ['lost', 'refused'], told: 'unanswered', next: ['A', 'done'], library: ['A'] },
  { line: ['lost', 'refused', 'refused'], told: 'unanswered', next: ['A', 'unanswered'], library: ['A'] },
  { line: ['lost', 'refused'], told: 'unanswered', next: ['B', 'done'], library: ['A', 'B'] },
  { line: ['lost', 'refused', 'refused'], told: 'unanswered', next: ['B', 'no_internet'], library: ['A'] },
])('$line: $told, then $next', async ({ line, told, next, library: expected }) => {
  faults.push(...line)
  expect(await outcome(save('A'))).toBe(told)
  if (next) expect(await outcome(save(next[0]))).toBe(next[1])
  expect(library).toEqual(expected)
})

it('corrects what an earlier attempt has made, whichever of them was heard', async () => {
  faults.push('lost', 'refused')
  expect(await outcome(save('A', { corrects: true }))).toBe('unanswered')
  // The correction does not get through, and nobody can look.
  faults.push(null, 'refused', 'refused')
  expect(await outcome(save('B', { corrects: true }))).toBe('unanswered')
  expect(await outcome(save('C', { corrects: true }))).toBe('done')
  expect(library).toEqual(['C'])
  expect(await outcome(save('C'))).toBe('taken')
})

it('is done once when it is asked for again while it is on its way', async () => {
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => {
    arrive = resolve
  })
  const changes = new OpenChanges(settings)
  const find = async (wanted: JsonRecord) =>
    library.includes(String(wanted.name)) ? { answer: 'found' } : null
  const saveSlowly = (name: string) =>
    AccountContext.run('me', () =>
      changes.settle({
        name: 'book',
        wanted: { name },
        find,
        send: async () => {
          await arrived
          library.push(name)
          return AccountContext.currentId
        },
      }),
    )
  const first = saveSlowly('A')
  await expect.poll(() => settings.findByUserIdAndKey('me', 'open_change/book')).not.toBeNull()
  const others = [saveSlowly('A'), saveSlowly('B')]
  setTimeout(arrive, 50)
  expect(await Promise.all([first, ...others])).toEqual(['me', 'found', 'me'])
  expect(library).toEqual(['A', 'B'])
})

it('is not looked for, and given up, while it is on its way', async () => {
  let lose = () => {}
  const lost = new Promise<void>((resolve) => {
    lose = resolve
  })
  const changes = new OpenChanges(settings)
  const send = async () => {
    await lost
    library.push('A')
    throw new UnansweredException()
  }
  const find = () => request(() => (library.includes('A') ? { answer: 'A' } : null))
  const changed = AccountContext.run('me', () =>
    outcome(changes.settle({ name: 'book', wanted: {}, send, find })),
  )
  await expect.poll(() => settings.findByUserIdAndKey('me', 'open_change/book')).not.toBeNull()
  const recalled = AccountContext.run('me', () => changes.recall('book', find))
  setTimeout(() => {
    faults.push('refused')
    lose()
  }, 50)
  expect([await changed, await recalled]).toEqual(['unanswered', 'A'])
})

it('tells what the service has said, also when the device is full by then', async () => {
  vi.spyOn(settings, 'deleteByUserIdAndKey').mockRejectedValue(new Error('no space'))
  expect(await outcome(save('A'))).toBe('done')
  faults.push(null)
  expect(await outcome(save('A'))).toBe('done')
  expect(library).toEqual(['A'])
})

it('is sent again where the service does not tell what became of it', async () => {
  const send = vi.fn(async () => 'done')
  send.mockRejectedValueOnce(new UnansweredException())
  const find = async () => {
    throw new UnansweredException()
  }
  const change = { name: 'number', wanted: { number: 1 }, send, find }
  const settle = () => AccountContext.run('me', () => new OpenChanges(settings).settle(change))
  expect(await outcome(settle())).toBe('unanswered')
  expect(await outcome(settle())).toBe('done')
})
