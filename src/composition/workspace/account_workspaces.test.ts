import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AccountWorkspacesImpl } from '@/application/workspace/account_workspaces_impl'
import { DefaultGuard } from '@/core/errors/default_guard'
import { type Failure, NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { sampleWorkspace } from '@/domain/test/sample_workspaces'
import type { UserWorkspace, WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { WorkspaceSelectionRepositoryImpl } from '@/infrastructure/workspace/workspace_selection_repository_impl'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'

const start = Date.parse('2026-01-05T10:00:00Z')
const minute = 60_000

beforeEach(() => void vi.useFakeTimers({ now: start }))
afterEach(() => void vi.useRealTimers())

const workspace = (
  categoryId: string,
  role: WorkspaceRoleType = 'member',
  minutesLeft = 90_000,
): UserWorkspace =>
  sampleWorkspace({
    categoryId,
    role,
    isActive: minutesLeft > 0,
    isExpired: minutesLeft <= 0,
    periodEndUtc: new Date(start + minutesLeft * minute),
  })

/** Starts the application. The test decides when the service answers, and in which order. */
function open(preferences = new MemoryPreferences()) {
  const signedIn = new Set(['me', 'other'])
  const asked: ((answer: Result<UserWorkspace[]>) => void)[] = []
  let openOrders = 0
  const workspaces = new AccountWorkspacesImpl(
    { currentUserId: 'me', captureSession: (id) => (signedIn.has(id) ? () => signedIn.has(id) : null) },
    {
      service: {
        getMyWorkspaces: () => new Promise((resolve) => asked.push(resolve)),
        getOpenRequestCount: async () => success(openOrders),
      },
      store: new WorkspaceSelectionRepositoryImpl(preferences, new DefaultGuard({ capture: () => {} })),
      time: { now: Date.now },
    },
  )
  const answer = async (index: number, told: UserWorkspace[] | Failure) => {
    asked[index]?.(Array.isArray(told) ? success(told) : failed(told))
    await vi.advanceTimersByTimeAsync(0)
  }
  return {
    workspaces,
    asked,
    answer,
    signedIn,
    preferences,
    setOpenOrders: (count: number) => {
      openOrders = count
    },
    shown: () => {
      const { status, selected, workspaces: all } = workspaces.current('me')
      return [status, selected?.id, ...all.map(({ id, isActive }) => (isActive ? id : `(${id})`))]
    },
  }
}

it('knows the workspaces at once after a restart, and loads them again after an hour', async () => {
  const first = open()
  void first.workspaces.refresh('me')
  void first.workspaces.refresh('me')
  expect(first.shown()).toEqual(['loading', undefined])
  await first.answer(0, [workspace('gym', 'mentor'), workspace('run'), workspace('swim', 'member', -5)])
  expect(first.shown()).toEqual(['ready', 'run:member', 'gym:mentor', 'run:member', '(swim:member)'])

  const second = open(first.preferences)
  expect(second.shown()).toEqual(first.shown())
  await vi.advanceTimersByTimeAsync(60 * minute - 1)
  await second.workspaces.refresh('me')
  expect([first.asked.length, second.asked.length]).toEqual([1, 0])
  await vi.advanceTimersByTimeAsync(1)
  void second.workspaces.refresh('me')
  expect(second.asked).toHaveLength(1)
})

it('does not ask a service that has failed again for a minute, unless the user insists', async () => {
  const { workspaces, answer, asked, shown } = open()
  void workspaces.refresh('me')
  await answer(0, new NetworkFailure('errors.network.timeout'))
  expect([shown(), workspaces.current('me').failure?.messageKey]).toEqual([
    ['failed', undefined],
    'errors.network.timeout',
  ])
  await workspaces.refresh('me')
  expect(asked).toHaveLength(1)
  void workspaces.refresh('me', { force: true })
  expect(shown()).toEqual(['loading', undefined])
  await answer(1, [workspace('run')])
  void workspaces.refresh('me', { force: true })
  await answer(2, new NetworkFailure())
  expect(shown()).toEqual(['ready', 'run:member', 'run:member'])
  expect(workspaces.current('me').failure).toBeInstanceOf(NetworkFailure)
})

it('keeps the workspace that the user has chosen, whatever older answers arrive', async () => {
  const { workspaces, answer, shown, preferences } = open()
  const both = [workspace('run'), workspace('gym', 'mentor')]
  void workspaces.refresh('me')
  await answer(0, both)
  void workspaces.refresh('me', { force: true })
  void workspaces.refresh('me', { force: true })
  const choosing = workspaces.select('me', 'gym:mentor')
  expect(shown()[1]).toBe('gym:mentor')
  await answer(2, [workspace('row'), ...both])
  await answer(1, [workspace('row')])
  expect(await choosing).toBe(true)
  expect(shown()).toEqual(['ready', 'gym:mentor', 'row:member', 'run:member', 'gym:mentor'])
  expect(open(preferences).shown()[1]).toBe('gym:mentor')
  expect(await workspaces.select('me', 'gone:member')).toBe(false)
})

it('selects an ordered workspace as soon as it is available, even after a restart', async () => {
  const first = open()
  void first.workspaces.refresh('me')
  await first.answer(0, [workspace('run'), workspace('gym', 'member', -5)])
  void first.workspaces.ordered('me')
  await first.answer(1, [workspace('run'), workspace('gym', 'member', -5)])
  expect(first.shown()[1]).toBe('run:member')

  const { workspaces, answer, shown } = open(first.preferences)
  void workspaces.refresh('me', { force: true })
  await answer(0, [workspace('run'), workspace('gym')])
  expect(shown()[1]).toBe('gym:member')

  void workspaces.ordered('me')
  // The service answers before the user's choice is stored.
  vi.spyOn(first.preferences, 'remove').mockReturnValueOnce(new Promise(() => {}))
  void workspaces.select('me', 'run:member')
  await vi.advanceTimersByTimeAsync(0)
  await answer(1, [workspace('run'), workspace('gym'), workspace('row')])
  expect(shown()[1]).toBe('run:member')
})

it('loads the workspaces again if an order was fulfilled while they were being loaded', async () => {
  const { workspaces, answer, asked, shown, setOpenOrders } = open()
  setOpenOrders(1)
  void workspaces.refresh('me')
  await answer(0, [])
  setOpenOrders(0)
  void workspaces.refresh('me', { force: true })
  await answer(1, [])
  expect(asked).toHaveLength(3)
  await answer(2, [workspace('run')])
  expect(shown()).toEqual(['ready', 'run:member', 'run:member'])
})

it('closes a workspace whose period ends while it is on screen, unless the service says that it is active', async () => {
  const { workspaces, answer, shown, asked } = open()
  void workspaces.refresh('me')
  await answer(0, [workspace('run', 'member', 30)])
  await vi.advanceTimersByTimeAsync(30 * minute)
  expect([shown(), asked.length]).toEqual([['ready', 'run:member', '(run:member)'], 2])
  await answer(1, [workspace('run', 'member', 30)])
  expect(shown()).toEqual(['ready', 'run:member', 'run:member'])
})

it('loads the workspaces again when a notification announces a change, once for each notification', async () => {
  const { workspaces, answer, asked, setOpenOrders } = open()
  void workspaces.refresh('me')
  await answer(0, [])
  setOpenOrders(2)
  const event = { eventType: 'WorkspaceActivated', eventId: 'n1' }
  void workspaces.notified('me', event)
  await vi.advanceTimersByTimeAsync(0)
  await answer(1, [workspace('run')])
  await workspaces.notified('me', event)
  await workspaces.notified('me', { eventType: 'ChatMessage', eventId: 'n2' })
  await workspaces.notified('other', event)
  await workspaces.notified('stranger', event)
  expect([asked.length, workspaces.current('me').openOrders]).toEqual([2, 2])
})

it('loads the workspaces again after a notification even if the device has no space to note it', async () => {
  const { workspaces, answer, asked, preferences } = open()
  void workspaces.refresh('me')
  await answer(0, [])
  vi.spyOn(preferences, 'set').mockResolvedValue(false)
  void workspaces.notified('me', { eventType: 'WorkspaceActivated', eventId: 'n1' })
  await vi.advanceTimersByTimeAsync(0)
  expect(asked).toHaveLength(2)
})

it('forgets an account that signs out, and ignores answers that arrive too late', async () => {
  const { workspaces, answer, shown, signedIn, preferences } = open()
  void workspaces.refresh('me')
  await answer(0, [workspace('run'), workspace('gym')])
  await workspaces.select('me', 'gym:member')
  void workspaces.refresh('me', { force: true })
  signedIn.delete('me')
  await workspaces.forget('me')
  await answer(1, [workspace('run')])
  expect(shown()).toEqual(['loading', undefined])
  expect(preferences.keys('cached_workspaces')).toEqual([])

  signedIn.add('me')
  void workspaces.refresh('me')
  await answer(2, [workspace('run'), workspace('gym')])
  expect(shown()[1]).toBe('gym:member')
})
