import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { SocketReconnectPolicy } from './socket_reconnect_policy'
import { type SocketRecoveryAttempt, SocketRecoveryController } from './socket_recovery_controller'

let log: unknown[]
let connect: (attempt: SocketRecoveryAttempt) => Promise<void>
let controller: SocketRecoveryController

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
  log = []
  connect = () => Promise.resolve()
  controller = new SocketRecoveryController({
    connect: (attempt) => {
      log.push(attempt.id)
      return connect(attempt)
    },
    close: () => {},
    report: (state) => log.push(state),
    onError: (error) => log.push(`${error}`),
  })
})

afterEach(() => vi.restoreAllMocks())

/** Lets the time pass, and returns what has happened since the last call. */
async function after(milliseconds: number) {
  await vi.advanceTimersByTimeAsync(milliseconds)
  return log.splice(0)
}

const refuse = () => Promise.reject('refused')
const failedRun = (id: number) => ['connecting', id, 'refused']

it('reconnects at growing intervals, and after five failures also when the user asks for it', async () => {
  connect = refuse
  void controller.start()
  expect(await after(0)).toEqual([...failedRun(1), 'connecting'])
  for (const [id, delay] of [
    [2, 1_000],
    [3, 2_000],
    [4, 4_000],
  ] as const) {
    expect(await after(delay - 1)).toEqual([])
    expect(await after(1)).toEqual([...failedRun(id), 'connecting'])
  }
  expect(await after(8_000)).toEqual([...failedRun(5), 'retryExhausted'])
  // The user can still start a try while the client retries by itself.
  expect(await after(16_000)).toEqual([6, 'refused', 'retryExhausted'])
  expect(await after(30_000)).toEqual([7, 'refused', 'retryExhausted'])
  void controller.start()
  expect(await after(0)).toEqual([...failedRun(8), 'connecting'])
})

it('begins with short intervals again after a connection that was ready', async () => {
  connect = refuse
  void controller.start()
  await after(7_000)
  connect = () => Promise.resolve()
  await after(8_000)
  controller.ready()
  controller.failed()
  expect(await after(1_000)).toEqual(['connecting', 'connecting', 6])
})

it('plans only one new attempt, even if a connection fails several times while it is being established', async () => {
  connect = async () => {
    controller.failed()
    controller.failed()
  }
  void controller.start()
  expect(await after(0)).toEqual(['connecting', 1, 'connecting'])
  controller.failed()
  void controller.start()
  connect = () => new Promise(() => {})
  expect(await after(1_000)).toEqual(['connecting', 2])
  expect(await after(10_000)).toEqual(['TimeoutError: Timeout has occurred', 'connecting'])
})

it.each([
  ['stopped', () => controller.stop(), ['closed'], ['connecting', 2]],
  ['shut out', () => controller.stop({ forbidden: true }), ['error'], []],
  ['disposed', () => controller.dispose(), [], []],
])('ignores the result of an attempt after the controller was %s', async (_, end, reported, afterStart) => {
  let fail = (_: string) => {}
  connect = () => new Promise((_, reject) => (fail = reject))
  void controller.start()
  await after(0)
  end()
  fail('late')
  controller.ready()
  controller.failed()
  expect(await after(60_000)).toEqual(reported)
  void controller.start()
  expect(await after(0)).toEqual(afterStart)
})

it.each([
  [0, 800, 1_200],
  [1, 800, 1_200],
  [5, 12_800, 19_200],
  [6, 24_000, 36_000],
  [100, 24_000, 36_000],
])('before attempt %i, waits between %i and %i ms', (attempt, shortest, longest) => {
  const delayAt = (random: number) => {
    vi.spyOn(Math, 'random').mockReturnValue(random)
    return SocketReconnectPolicy.nextDelay(attempt)
  }
  expect([delayAt(0), delayAt(1)]).toEqual([shortest, longest])
})
