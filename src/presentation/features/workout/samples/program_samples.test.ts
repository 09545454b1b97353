import { expect, it } from 'vitest'
import { Translate } from '@/core/texts/translate'
import { rowsOf, stageCount } from '@/domain/workout/programs/program_tree'
import { sampleIds, writeSample } from './program_samples'

it('writes samples with as many rows and stages as their explanations tell', () => {
  const counts = sampleIds.map((id) => {
    const { sessions } = writeSample(id, new Translate('en'))
    const rows = sessions.flatMap(rowsOf)
    expect(new Set(rows.map((row) => row.id)).size).toBe(rows.length)
    return [id, rows.length, ...sessions.map(stageCount)]
  })
  expect(counts).toEqual([
    ['independent', 6, 6],
    ['superset', 2, 6],
    ['triset', 3, 9],
    ['drop', 3, 3],
    ['rest_pause', 3, 3],
    ['mixed', 2, 4],
  ])
})
