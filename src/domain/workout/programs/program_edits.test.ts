/*
 * Checks edits of the program tree on small hand-built trees, both for their results and for the
 * objects they reuse. Most results are compared as short strings of places and ids, while `toBe`
 * tells whether an object is the same one. New ids come from a fresh counter, so the expected ids
 * also fix the order in which they are drawn.
 */
import { expect, it } from 'vitest'
import {
  canDuplicateSet,
  canSplitSet,
  changeBlock,
  copySession,
  duplicateSet,
  splitSet,
  withCopy,
  withoutPart,
  withPart,
  withPartMoved,
} from './program_edits'
import { block, row, section, session, set } from './test/sample_program'

const ids = (parts: readonly { id: string; orderIndex: number }[]) =>
  parts.map(({ id, orderIndex }) => `${orderIndex}${id}`).join(' ')

const newIds = () => {
  let next = 0
  return () => {
    next += 1
    return `new${next}`
  }
}

/**
 * `session` gives the place 0, so the second session gets its 1 by hand.
 */
const sessions = [
  session('s1', section('a', {}, block('b1', {}, set('x', row('r'))), block('b2', {}, set('y', row('q'))))),
  { ...session('s2', section('c', {})), orderIndex: 1 },
]

it('creates new objects only for the changed part and the parts around it', () => {
  const edited = changeBlock(sessions, ['s1', 'a', 'b1'], (b) => ({ ...b, sets: withPart(b.sets, set('n')) }))
  const blocks = edited[0]?.sections[0]?.blocks
  expect(ids(blocks?.[0]?.sets ?? [])).toBe('0x 1n')
  expect(blocks?.[0]).not.toBe(sessions[0]?.sections[0]?.blocks[0])
  expect(blocks?.[1]).toBe(sessions[0]?.sections[0]?.blocks[1])
  expect(edited[1]).toBe(sessions[1])
})

it('returns the same tree if the part no longer exists or the edit changes nothing', () => {
  expect(changeBlock(sessions, ['s1', 'gone', 'b1'], (b) => ({ ...b, name: 'late' }))).toBe(sessions)
  expect(changeBlock(sessions, ['s1', 'a', 'b1'], (b) => b)).toBe(sessions)
})

it('numbers the parts of a list by their places', () => {
  // z starts at 7, so 2z in the results shows a renumbered part, while y already has its place 1
  // and stays the same object.
  const sets = [set('x'), { ...set('y'), orderIndex: 1 }, { ...set('z'), orderIndex: 7 }]
  expect(ids(withPart(sets, set('n')))).toBe('0x 1y 2z 3n')
  expect(ids(withPart(sets, set('y', row('r'))))).toBe('0x 1y 2z')
  expect(ids(withoutPart(sets, 'x'))).toBe('0y 1z')
  expect(ids(withPartMoved(sets, 'z', -1))).toBe('0x 1z 2y')
  expect(withPartMoved(sets, 'x', -1)).toBe(sets)
  expect(withPart(sets, set('n'))[1]).toBe(sets[1])
})

it('splits a set into its rows, which keep their ids', () => {
  const split = splitSet([set('x', row('r'), row('q')), set('y', row('p'))], 'x', newIds())
  expect(ids(split)).toBe('0x 1new1 2y')
  expect(split.map(({ rows }) => ids(rows))).toEqual(['0r', '0q', '0p'])
})

it('duplicates a set with new ids throughout', () => {
  const doubled = duplicateSet([set('x', row('r'), row('q')), set('y')], 'x', newIds())
  expect(ids(doubled)).toBe('0x 1new1 2y')
  expect(ids(doubled[1]?.rows ?? [])).toBe('0new2 1new3')
})

it('inserts a copy after its original, with new ids on all levels', () => {
  // Ids are drawn from the top down, branch by branch: new1 for the session, new2 for the section,
  // new3 to new5 for b1 with its set and row, new6 to new8 for b2.
  const copied = withCopy(sessions, 's1', (original) => copySession(original, newIds()))
  expect(ids(copied)).toBe('0s1 1new1 2s2')
  const [copy] = copied[1]?.sections ?? []
  expect([copy?.id, ids(copy?.blocks ?? []), copy?.blocks[1]?.sets[0]?.rows[0]?.id]).toEqual([
    'new2',
    '0new3 1new6',
    'new8',
  ])
  expect(withCopy(sessions, 'gone', (original) => original)).toBe(sessions)
})

it('keeps a block within 100 sets', () => {
  const sets = (count: number) => [
    set('x', row('1'), row('2'), row('3')),
    ...Array.from({ length: count - 1 }, (_, place) => set(`${place}`, row('r'))),
  ]
  // Splitting x replaces one set by three: 98 - 1 + 3 is 100, but 99 - 1 + 3 is 101. Set 0 has a
  // single row, so there is nothing to split.
  expect([canSplitSet(sets(98), 'x'), canSplitSet(sets(99), 'x'), canSplitSet(sets(2), '0')]).toEqual([
    true,
    false,
    false,
  ])
  // A copy adds one set however many rows it has, so 99 sets still leave room.
  expect([canDuplicateSet(sets(99), 'x'), canDuplicateSet(sets(100), 'x')]).toEqual([true, false])
  expect(canDuplicateSet([set('x')], 'x')).toBe(false)
})
