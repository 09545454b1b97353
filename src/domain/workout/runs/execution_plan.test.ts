import { expect, it } from 'vitest'
import { block, row, section, session, set } from '../programs/test/sample_program'
import { canVisit, currentRound, planExecution, restAfter, shareDone } from './execution_plan'

const planOf = (...sections: ReturnType<typeof section>[]) => planExecution(session('s', ...sections), null)

const superset = block(
  'b',
  { roundsCount: 2, restAfterRoundSeconds: 90, restAfterGroupSeconds: 120 },
  set('x', row('a', { restSeconds: 45 }), row('b')),
  set('y', row('c', { restSeconds: 30 })),
)

it('goes through a block round by round, and through a round set by set', () => {
  const { stages, steps, groups } = planOf(
    section('m', {}, superset),
    section('n', {}, block('z', {}, set('w', row('d')))),
  )
  expect(stages.map(({ id }) => id).join(' ')).toBe('a:1 b:1 c:1 a:2 b:2 c:2 d:1')
  expect(steps.map(({ first, end }) => [first, end])).toEqual([
    [0, 2],
    [2, 3],
    [3, 5],
    [5, 6],
    [6, 7],
  ])
  expect(groups.map(({ key, first, end }) => [key, first, end])).toEqual([
    ['0:0', 0, 6],
    ['1:0', 6, 7],
  ])
})

it('keeps sections apart that have the same order index', () => {
  const twin = (id: string) => ({
    ...section(id, {}, block(id, { roundsCount: 2 }, set(id, row(id)))),
    orderIndex: 1,
  })
  const { stages, groups } = planExecution({ ...session('s'), sections: [twin('a'), twin('b')] }, null)
  expect(stages.map(({ id }) => id)).toEqual(['a:1', 'a:2', 'b:1', 'b:2'])
  expect(new Set(groups.map(({ key }) => key)).size).toBe(2)
})

it('has no stages for blocks without rounds or rows', () => {
  expect(
    planOf(section('m', {}, block('b', { roundsCount: 0 }, set('x', row('a'))), block('c', {}, set('y'))))
      .groups,
  ).toEqual([])
})

it('takes the rest of the largest part that ends with a stage, even if it is shorter', () => {
  const rests = (values: object) => {
    const next = section('n', {}, block('z', {}, set('w', row('d', { restSeconds: 5 }))))
    const plan = planOf(section('m', values, superset), next)
    return plan.stages.map((_, index) => {
      const rest = restAfter(plan, index)
      return rest && `${rest.seconds} ${rest.label}`
    })
  }
  expect(rests({})).toEqual([
    '45 workout.rows.rest_row',
    null,
    '90 workout.session.rest_round',
    '45 workout.rows.rest_row',
    null,
    '120 workout.block.rest_after_group',
    '5 workout.rows.rest_set',
  ])
  expect(rests({ restAfterSectionSeconds: 60 })[5]).toBe('60 workout.section.rest')
})

it('derives progress, round and accessible stages from the number of finished stages', () => {
  const plan = planOf(section('m', {}, superset))
  const [group] = plan.groups
  if (!group) throw new Error('The plan has a group')
  expect([0, 2, 3, 6].map((done) => [shareDone(group, done), currentRound(plan, group, done)])).toEqual([
    [0, 1],
    [1 / 3, 1],
    [0.5, 2],
    [1, 2],
  ])
  expect([1, 3, 4, -1].map((index) => canVisit(plan, index, 3))).toEqual([true, true, false, false])
  expect(canVisit(plan, 6, 6)).toBe(false)
})
