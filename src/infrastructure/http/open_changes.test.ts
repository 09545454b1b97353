/*
 * Tests `OpenChanges` with a real `OpenChangeStore` on in-memory storage, against a fake library
 * and a fake shop that keep their objects in arrays. The fakes pass their work through `request`,
 * which takes one entry from the front of `faults` per call, so a test scripts the network by
 * queueing faults in the order in which requests will be made. `save` and `order` build new
 * instances for each attempt, so what one attempt knows of another comes from `storage` alone. The
 * tests of simultaneous calls share one instance instead, because the queue for a name lives in
 * the instance.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import {
  NetworkException,
  type ServerException,
  UnansweredException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import type { JsonRecord } from '@/core/json/json_reader'
import { MemorySecureStorage } from '@/platform/secure_storage/memory_secure_storage'
import { OpenChangeStore } from './open_change_store'
import { OpenChanges } from './open_changes'

/** A fake service that accepts each name only once, and the faults that the next requests meet, in this order. */
const library: string[] = []
const faults: ('lost' | 'refused' | 'offline' | null)[] = []
let storage: MemorySecureStorage
let isSignedIn: boolean
const place = 'open_change/me/book'
/**
 * The store only checks whether `captureSession` returns something, so null stands for a
 * signed-out account. `storage` and `isSignedIn` are read late, so a test can change them.
 */
const store = () => new OpenChangeStore(storage, { captureSession: () => (isSignedIn ? () => true : null) })

beforeEach(() => {
  storage = new MemorySecureStorage()
  library.length = 0
  faults.length = 0
  isSignedIn = true
})

/**
 * "refused" fails before the work and "lost" after it, yet both throw the same `noAnswer`, so the
 * caller cannot tell them apart. "offline" throws a plain `NetworkException`, which counts as
 * never sent. With null or an empty queue the work succeeds.
 */
async function request<T>(work: () => T, noAnswer: ServerException = new UnansweredException()): Promise<T> {
  const fault = faults.shift()
  if (fault === 'offline') throw new NetworkException('no_internet')
  if (fault === 'refused') throw noAnswer
  const answer = work()
  if (fault === 'lost') throw noAnswer
  return answer
}

/** Saves a book with a new instance of `OpenChanges`, as after a restart of the application. */
const save = (name: string, { corrects = false, isPersonal = false } = {}) =>
  AccountContext.run('me', () =>
    new OpenChanges(store()).makeOnce({
      name: 'book',
      wanted: { name },
      isPersonal,
      send: () =>
        request(() => {
          // Makes a blind second sending visible: it ends in "taken" instead of "done".
          if (library.includes(name)) throw new ValidationException('taken')
          library.push(name)
          return name
        }),
      // A question without an answer throws a `NetworkException` here. An `UnansweredException`
      // would mean that the service cannot tell, and the change would be sent again.
      find: (wanted) =>
        request(() => {
          const answer = library.find((one) => one === wanted.name)
          return answer ? { answer } : null
        }, new NetworkException('no_internet')),
      ...(corrects && {
        correct: (found: string) =>
          request(() => {
            // Replaces the found name in its place, so a correction leaves the number of books
            // unchanged.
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

// In the fourth row A is saved, but its answer, the question after it and the question of the
// second attempt all fail. The second attempt also wants A, so it reports "unanswered". In the
// last row it wants B, which was not sent yet, so the plain "no_internet" remains.
it.each<{ line: typeof faults; told: string; next?: [name: string, told: string]; library: string[] }>([
  { line: ['lost'], told: 'done', library: ['A'] },
  { line: ['refused'], told: 'connection_error', next: ['A', 'done'], library: ['A'] },
  { line: ['lost', 'refused'], told: 'unanswered', next: ['A', 'done'], library: ['A'] },
  { line: ['lost', 'refused', 'refused'], told: 'unanswered', next: ['A', 'unanswered'], library: ['A'] },
  { line: ['lost', 'refused'], told: 'unanswered', next: ['B', 'done'], library: ['A', 'B'] },
  { line: ['lost', 'refused', 'refused'], told: 'unanswered', next: ['B', 'no_internet'], library: ['A'] },
])('saves no book twice: $line gives $told, then $next', async ({ line, told, next, library: expected }) => {
  faults.push(...line)
  expect(await outcome(save('A'))).toBe(told)
  if (next) expect(await outcome(save(next[0]))).toBe(next[1])
  expect(library).toEqual(expected)
})

it('corrects the result of whichever earlier attempt has reached the service', async () => {
  faults.push('lost', 'refused')
  expect(await outcome(save('A', { corrects: true }))).toBe('unanswered')
  // Neither the correction nor the question about it gets an answer.
  faults.push(null, 'refused', 'refused')
  // The question about A succeeds, the correction to B and the question about B fail. Both wishes
  // stay stored, B first, so the next attempt looks for B, finds A and corrects that to C.
  expect(await outcome(save('B', { corrects: true }))).toBe('unanswered')
  expect(await outcome(save('C', { corrects: true }))).toBe('done')
  expect(library).toEqual(['C'])
  // The change was closed after C. Were it still open, C would be found and the outcome would be
  // "done".
  expect(await outcome(save('C'))).toBe('taken')
})

it('keeps earlier open changes, but adds none, if a request is never sent', async () => {
  // An older book with the same name. It must not be taken for the result of a request that was never sent.
  library.push('A')
  faults.push('offline')
  expect(await outcome(save('A'))).toBe('no_internet')
  expect(await outcome(save('A'))).toBe('taken')

  faults.push('lost', 'refused')
  expect(await outcome(save('B', { corrects: true }))).toBe('unanswered')
  faults.push(null, 'offline')
  expect(await outcome(save('C', { corrects: true }))).toBe('no_internet')
  // The offline correction to C restored the open change B, which is now found and corrected. Had
  // B been forgotten, the library would hold A, B and D.
  expect(await outcome(save('D', { corrects: true }))).toBe('done')
  expect(library).toEqual(['A', 'D'])
})

/** The orders of a fake shop, which carries out each key only once. */
const orders: { key: string; wanted: string; status: 'waits' | 'over' }[] = []

const order = (wanted: string) =>
  AccountContext.run('me', () =>
    new OpenChanges(store()).makeOnce({
      name: 'order',
      wanted: { wanted },
      isPersonal: false,
      key: crypto.randomUUID(),
      // A repeated key adds no order and returns the current status of the known one, which may be
      // "over" by then.
      send: (key) =>
        request(() => {
          const known = orders.find((one) => one.key === key)
          if (!known) orders.push({ key, wanted, status: 'waits' })
          return known?.status ?? 'waits'
        }),
      isOver: (status) => status === 'over',
      // Looks for the earlier wish, not its key, and ignores orders that have ended.
      wasDone: (earlier) =>
        request(() => orders.some((one) => one.wanted === earlier.wanted && one.status === 'waits')),
      refusal: 'errors.assigned_before',
    }),
  )

it('sends the same order again with its key, and only looks for it before a different order', async () => {
  // `orders` is not reset before each test, so orders of another test could remain.
  orders.length = 0
  const wishes = () => orders.map(({ wanted }) => wanted)
  // If the second order needed more than one request, it would meet the last fault.
  faults.push('lost', null, 'refused')
  expect(await outcome(order('A'))).toBe('unanswered')
  expect(await outcome(order('A'))).toBe('done')
  expect(await outcome(order('A'))).toBe('unanswered')
  expect(wishes()).toEqual(['A'])

  // The third attempt did not reach the shop. Its stored key is unknown there, so sending it again
  // makes a second order although the first has ended.
  for (const one of orders) one.status = 'over'
  expect(await outcome(order('A'))).toBe('done')
  expect(wishes()).toEqual(['A', 'A'])

  faults.push('lost')
  expect(await outcome(order('B'))).toBe('unanswered')
  // This fault meets the question whether B was carried out, so C is not sent and B stays open.
  // The next attempt learns that B exists, refuses once and closes it, and the one after that
  // orders C.
  faults.push('offline')
  expect(await outcome(order('C'))).toBe('no_internet')
  expect(await outcome(order('C'))).toBe('errors.assigned_before')
  expect(await outcome(order('C'))).toBe('done')
  expect(wishes()).toEqual(['A', 'A', 'B', 'C'])

  // If an order has ended by the time that the user tries again, the user wants a new one.
  faults.push('lost')
  expect(await outcome(order('D'))).toBe('unanswered')
  for (const one of orders) one.status = 'over'
  // The repeated key returns an order that is over, so the same attempt sends D again with a fresh
  // key.
  expect(await outcome(order('D'))).toBe('done')
  expect(wishes()).toEqual(['A', 'A', 'B', 'C', 'D', 'D'])
})

it('deletes changes with personal data when the user signs out, but keeps the keys of orders', async () => {
  faults.push('lost')
  expect(await outcome(order('E'))).toBe('unanswered')
  faults.push('lost', 'refused')
  expect(await outcome(save('A', { isPersonal: true }))).toBe('unanswered')
  expect(await storage.keys('')).toEqual(['open_change/me/order', place])
  isSignedIn = false
  await store().forgetPersonal('me')
  expect(await storage.keys('')).toEqual(['open_change/me/order'])
  // As if the request had still been running when the user signed out.
  faults.push('lost', 'refused')
  // The request itself still runs after the sign-out; only the storing of the personal change is
  // skipped.
  expect(await outcome(save('B', { isPersonal: true }))).toBe('unanswered')
  expect(await storage.keys('')).toEqual(['open_change/me/order'])
})

it('makes a change only once if it is requested again while it is being sent', async () => {
  let arrive = () => {}
  const arrived = new Promise<void>((resolve) => {
    arrive = resolve
  })
  const changes = new OpenChanges(store())
  const find = async (wanted: JsonRecord) =>
    library.includes(String(wanted.name)) ? { answer: 'found' } : null
  const saveSlowly = (name: string) =>
    AccountContext.run('me', () =>
      changes.makeOnce({
        name: 'book',
        wanted: { name },
        isPersonal: false,
        find,
        send: async () => {
          await arrived
          library.push(name)
          return AccountContext.currentId
        },
      }),
    )
  const first = saveSlowly('A')
  // The change is stored before it is sent, so a stored value shows that the first call is under
  // way.
  await expect.poll(() => storage.read(place)).not.toBeNull()
  const others = [saveSlowly('A'), saveSlowly('B')]
  // The delay gives both later calls time to read the open change before the first one is settled.
  setTimeout(arrive, 50)
  // The second call for A finds the book instead of sending it. B is a different wish without
  // `correct` or `refusal`, so it is sent too. The answer "me" shows that the account context
  // survives the wait.
  expect(await Promise.all([first, ...others])).toEqual(['me', 'found', 'me'])
  expect(library).toEqual(['A', 'B'])
})

it('does not look for a change, or forget it, while it is being sent', async () => {
  let lose = () => {}
  const lost = new Promise<void>((resolve) => {
    lose = resolve
  })
  const changes = new OpenChanges(store())
  const send = async () => {
    await lost
    library.push('A')
    throw new UnansweredException()
  }
  const find = () => request(() => (library.includes('A') ? { answer: 'A' } : null))
  const changed = AccountContext.run('me', () =>
    outcome(changes.makeOnce({ name: 'book', wanted: {}, isPersonal: false, send, find })),
  )
  await expect.poll(() => storage.read(place)).not.toBeNull()
  const recalled = AccountContext.run('me', () => changes.recall('book', find))
  setTimeout(() => {
    // Queued just before the answer is lost, so the fault meets the question that `makeOnce` asks.
    // A `recall` that did not wait would have found an empty library, returned null and closed the
    // change.
    faults.push('refused')
    lose()
  }, 50)
  expect([await changed, await recalled]).toEqual(['unanswered', 'A'])
})

it('returns the answer of the service even if the outcome cannot be stored, because the device is full', async () => {
  const write = storage.writeAll.bind(storage)
  vi.spyOn(storage, 'writeAll').mockImplementation(async (entries) => {
    // A null entry deletes, so storing the change before sending works, but closing it afterwards
    // fails.
    if (Object.values(entries).includes(null)) throw new Error('no space')
    await write(entries)
  })
  expect(await outcome(save('A'))).toBe('done')
  faults.push(null)
  // The change is still open, so this attempt finds the book instead of sending it and being told
  // "taken".
  expect(await outcome(save('A'))).toBe('done')
  expect(library).toEqual(['A'])
})

it('sends a change again if the service cannot tell whether it was carried out', async () => {
  const send = vi.fn(async () => 'done')
  send.mockRejectedValueOnce(new UnansweredException())
  const find = async () => {
    throw new UnansweredException()
  }
  const change = { name: 'number', wanted: { number: 1 }, isPersonal: false, send, find }
  const attempt = () => AccountContext.run('me', () => new OpenChanges(store()).makeOnce(change))
  expect(await outcome(attempt())).toBe('unanswered')
  // The question fails again with an `UnansweredException`, which does not stop this attempt: it
  // sends the change once more, and now `send` succeeds.
  expect(await outcome(attempt())).toBe('done')
})
