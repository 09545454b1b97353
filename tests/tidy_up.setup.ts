import { afterAll, vi } from 'vitest'

// Test files share their threads, so none may leave its own clock or globals to the next.
afterAll(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})
