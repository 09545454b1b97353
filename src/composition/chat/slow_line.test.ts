import { expect, it, vi } from 'vitest'
import { connectedPhones } from '@/composition/test/connected_phones'
import { NodeWebSocket } from '@/platform/socket/phoenix_test_server'
import { coach } from '../../../local_services/people/first_people'

const phones = connectedPhones()
const bytesPerSecond = 10_000

/** Whatever arrives takes its time, one frame after the other. */
class SlowWebSocket extends NodeWebSocket {
  private freeAt = 0

  override emit(event: string | symbol, ...values: unknown[]): boolean {
    const [data] = values
    if (event !== 'message' || !(data instanceof Buffer)) return super.emit(event, ...values)
    const now = performance.now()
    this.freeAt = Math.max(now, this.freeAt) + (data.length / bytesPerSecond) * 1000
    setTimeout(() => super.emit(event, ...values), this.freeAt - now)
    return true
  }
}

it.each([
  ['timed messages', { people: 1, messages: 100, ttlSeconds: 3600 }],
  ['the messages of five people', { people: 5, messages: 500 }],
])('fetches %s once over a line of 10 kB a second', async (_, waiting) => {
  const { device } = await phones.take()
  device.connectivity.setOnline(false)
  phones.services.residents.fillInbox(coach.id, waiting)
  vi.stubGlobal('WebSocket', SlowWebSocket)
  device.connectivity.setOnline(true)
  const begunAt = performance.now()
  const countLater = async () => {
    await vi.advanceTimersByTimeAsync(250)
    return (await device.database.first<{ n: number }>('SELECT count(*) AS n FROM private_messages'))?.n
  }
  await expect.poll(countLater, { interval: 10 }).toBe(waiting.messages)
  // The bytes alone take the larger half of it.
  expect(performance.now() - begunAt).toBeLessThan(55_000)
})
