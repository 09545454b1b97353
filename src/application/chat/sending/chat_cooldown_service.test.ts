import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ChatCooldownService } from './chat_cooldown_service'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('waits longer if the service asks for another pause during the wait', async () => {
  let notBefore = Date.now() + 5_000
  const cooldowns = {
    notBefore: async () => notBefore,
    extend: async (_accountId: string, _group: string, deadline: number) => {
      notBefore = Math.max(notBefore, deadline)
    },
  }
  const service = new ChatCooldownService(cooldowns, { now: () => Date.now() })
  const send = vi.fn(async () => {})
  const sent = service.keep('me', 'sync', send)
  await vi.advanceTimersByTimeAsync(4_000)
  await service.record('me', 'sync', 20_000)
  await vi.advanceTimersByTimeAsync(19_000)
  expect(send).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1_000)
  await sent
  expect(send).toHaveBeenCalledOnce()
})
