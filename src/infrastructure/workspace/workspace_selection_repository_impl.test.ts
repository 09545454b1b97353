import { describe, expect, it } from 'vitest'
import { DefaultGuard } from '@/core/errors/default_guard'
import { sampleWorkspace } from '@/domain/test/sample_workspaces'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { dirtyReadCache } from '@/domain/workspace/workspace_read_cache'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'
import { WorkspaceSelectionRepositoryImpl } from './workspace_selection_repository_impl'

function open(preferences = new MemoryPreferences()) {
  const reports: string[] = []
  const guard = new DefaultGuard({ capture: (_, origin) => reports.push(origin) })
  const workspaces = new WorkspaceSelectionRepositoryImpl(preferences, guard)
  const changes: string[] = []
  workspaces.selectionChanges.subscribe(({ origin, phase }) => changes.push(`${origin} ${phase}`))
  return { workspaces, preferences, changes, reports }
}

const workspace = (categoryId: string, role: WorkspaceRoleType = 'member') =>
  sampleWorkspace({ categoryId, role })
const always = () => true

describe('the selected workspace', () => {
  it('is announced when the user asks for it, and once more when it is stored', async () => {
    const { workspaces, changes } = open()
    const selecting = workspaces.selectWorkspace('me', workspace('gym'), {
      isCurrent: always,
      origin: 'user',
    })
    expect([changes, workspaces.getSelectedWorkspaceId('me')]).toEqual([['user requested'], null])
    await selecting
    await workspaces.selectWorkspace('me', workspace('run', 'mentor'), {
      isCurrent: always,
      origin: 'automatic',
    })
    expect(changes).toEqual(['user requested', 'user committed', 'automatic committed'])
    expect(workspaces.getSelectedWorkspaceId('me')).toBe('run:mentor')
    expect(workspaces.getSelectedWorkspaceId('me', 'member')).toBe('gym:member')
    expect(workspaces.getSelectedWorkspaceId('other')).toBeNull()

    await workspaces.clearSelectedWorkspaceId('me')
    expect(workspaces.getSelectedWorkspaceId('me')).toBeNull()
    expect(workspaces.getSelectedWorkspaceId('me', 'mentor')).toBe('run:mentor')
  })

  it('is the last choice, even if an automatic one was still running', async () => {
    const { workspaces, changes } = open()
    let isCurrent = true
    const automatic = workspaces.selectWorkspace('me', workspace('run'), {
      isCurrent: () => isCurrent,
      origin: 'automatic',
    })
    isCurrent = false
    const byUser = workspaces.selectWorkspace('me', workspace('gym'), { isCurrent: always, origin: 'user' })
    await Promise.all([automatic, byUser])
    expect(workspaces.getSelectedWorkspaceId('me')).toBe('gym:member')
    expect(changes).toEqual(['user requested', 'user committed'])
  })

  it('needs an account and a workspace', async () => {
    const { workspaces, preferences, changes } = open()
    const byUser = { isCurrent: always, origin: 'user' } as const
    await workspaces.selectWorkspace('', workspace('gym'), byUser)
    await workspaces.selectWorkspace('me', { ...workspace('gym'), id: '' }, byUser)
    await workspaces.clearSelectedWorkspaceId('')
    await workspaces.setCachedWorkspaces('', [workspace('gym')])
    expect([changes, preferences.keys()]).toEqual([[], []])
  })

  it('is not committed when it could not be stored', async () => {
    class FullPreferences extends MemoryPreferences {
      override set = async () => false
    }
    const { workspaces, changes, reports } = open(new FullPreferences())
    const selecting = workspaces.selectWorkspace('me', workspace('gym'), {
      isCurrent: always,
      origin: 'user',
    })
    await expect(selecting).rejects.toThrow('Workspace role selection could not be persisted.')
    expect(changes).toEqual(['user requested'])
    expect(reports).toEqual(['Guard:WorkspaceSelectionRepository.selectWorkspace'])
  })
})

describe('cached workspaces', () => {
  it('are the same after they were stored and read again', async () => {
    const { workspaces } = open()
    const unpaid = { ...workspace('ride'), isActive: false, periodEndUtc: null }
    await workspaces.setCachedWorkspaces('me', [workspace('gym', 'mentor'), unpaid])
    expect(workspaces.getCachedWorkspaces('me')).toEqual([workspace('gym', 'mentor'), unpaid])
  })

  it.each([
    ['no JSON', []],
    ['{}', []],
    ['[{"id":"old","categoryId":"gym","role":"2"}]', [{ id: 'gym:mentor', rootCategoryId: 'gym', name: '' }]],
    ['[{"categoryId":"gym","role":7,"periodEndUtc":"soon"}]', [{ id: 'gym:member', periodEndUtc: null }]],
    ['[{"categoryId":5},null,{"categoryId":"gym"}]', [{ id: 'gym:member' }]],
  ])('are read from %s', (stored, expected) => {
    const { workspaces } = open(new MemoryPreferences([['cached_workspaces_me', stored]]))
    expect(workspaces.getCachedWorkspaces('me')).toMatchObject(expected)
  })
})

describe('the cache of earlier requests', () => {
  const now = new Date('2026-01-05T10:00:00Z')
  const cache = { fetchedAtUtc: now, attemptedAtUtc: now, dirty: false, count: 3, notificationIds: ['n1'] }

  it('is kept for each kind until it is cleared', async () => {
    const { workspaces } = open()
    await workspaces.setWorkspaceReadCache('me', 'openRequests', cache)
    await workspaces.selectWorkspace('me', workspace('gym'), { isCurrent: always, origin: 'user' })
    expect(workspaces.getWorkspaceReadCache('me', 'openRequests')).toEqual(cache)
    expect(workspaces.getWorkspaceReadCache('me', 'memberships')).toEqual(dirtyReadCache)
    await workspaces.clearWorkspaceReadCaches('me')
    expect(workspaces.getWorkspaceReadCache('me', 'openRequests')).toEqual(dirtyReadCache)
    expect(workspaces.getSelectedWorkspaceId('me')).toBe('gym:member')
  })

  it.each([
    ['an older version', { ...cache, schemaVersion: 1 }, { ...cache, attemptedAtUtc: null, dirty: true }, 0],
    [
      'odd values',
      { schemaVersion: 2, count: -1, notificationIds: [1, 'n1'] },
      { count: null, dirty: true },
      0,
    ],
    ['no object', [], dirtyReadCache, 1],
  ])('is not trusted: %s', (_, stored, expected, reported) => {
    const json = JSON.stringify(stored)
    const { workspaces, reports } = open(new MemoryPreferences([['workspace_read_v1_memberships_me', json]]))
    expect(workspaces.getWorkspaceReadCache('me', 'memberships')).toMatchObject(expected)
    expect(reports).toHaveLength(reported)
  })
})
