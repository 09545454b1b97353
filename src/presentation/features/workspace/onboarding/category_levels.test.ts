/*
 * Checks the helpers that walk the tree of sports and mark its groups, using sample categories.
 */
import { expect, it } from 'vitest'
import { sampleCategory } from '@/domain/test/sample_workspaces'
import type { WorkspaceCategory } from '@/domain/workspace/workspace_category'
import { effectivePath, groupColor, levelAt, withGroupHeadings } from './category_levels'

it('opens a single top category from the start', () => {
  const swim = sampleCategory('swim', { children: [sampleCategory('dive')] })
  const sports = sampleCategory('sports', { children: [swim] })
  const shown = (path: WorkspaceCategory[], top: WorkspaceCategory[]) =>
    levelAt(effectivePath(path, top), top).map(({ id }) => id)
  // The empty path becomes [sports], so the level is the children of that single root.
  expect(shown([], [sports])).toEqual(['swim'])
  expect(shown([sports, swim], [sports])).toEqual(['dive'])
  // Two roots leave a choice, so the path stays empty and the roots themselves are shown.
  expect(shown([], [sports, sampleCategory('chess')])).toEqual(['sports', 'chess'])
})

it('names each group once, and tells two groups apart by their colours', () => {
  const level = [
    sampleCategory('run', { groupId: 'g1' }),
    sampleCategory('chess'),
    sampleCategory('box', { groupId: 'g2' }),
    sampleCategory('row', { groupId: 'g1' }),
  ]
  // 'row' gets no heading although other sports stand between it and 'run': groups are remembered
  // across the whole level.
  expect(withGroupHeadings(level).map(({ isFirst }) => isFirst)).toEqual([true, false, true, false])
  expect(groupColor('g1')).not.toBe(groupColor('g2'))
  // A blank id counts as no group.
  expect(groupColor(' ')).toBeNull()
  // This id is so long that its hash would exceed the exact integers if it were not cut to 31 bits.
  expect(groupColor('6a1d0000-0000-4000-8000-000000000001')).toMatch(/^#/)
})
