import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ForbiddenFailure, ServerFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { readWithWorkspaceAccessRetry } from './workspace_access'

beforeEach(() => void vi.useFakeTimers({ now: 0 }))
afterEach(() => void vi.useRealTimers())

const refused = failed(new ForbiddenFailure())
const notYet = failed(new ForbiddenFailure('label.workspace_access_provisioning'))
const broken = failed(new ServerFailure())

it.each<{ answers: Result<string>[]; isMember?: boolean; takes?: number; asked: number[]; result: unknown }>([
  { answers: [success('a')], asked: [0], result: success('a') },
  { answers: [refused], isMember: false, asked: [0], result: refused },
  { answers: [refused, refused, success('a')], asked: [0, 2, 6], result: success('a') },
  { answers: [refused, broken], asked: [0, 2], result: broken },
  { answers: [refused, refused, refused, refused], asked: [0, 2, 6, 14], result: notYet },
  { answers: [refused, refused, refused], takes: 12, asked: [0, 14], result: notYet },
])('sends the request at $asked seconds', async ({ answers, isMember = true, takes = 0, asked, result }) => {
  const times: number[] = []
  const answer = readWithWorkspaceAccessRetry({
    read: async () => {
      times.push(Date.now() / 1000)
      const next = answers[times.length - 1] ?? broken
      if (takes > 0) await new Promise((resolve) => setTimeout(resolve, takes * 1000))
      return next
    },
    hasActiveMembership: () => isMember,
  })
  await vi.advanceTimersByTimeAsync(60_000)
  expect([await answer, times]).toEqual([result, asked])
})
