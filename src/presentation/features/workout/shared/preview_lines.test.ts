import { expect, it } from 'vitest'
import { block, row, section, session, set } from '@/domain/workout/programs/test/sample_program'
import { layOutPreview } from './preview_lines'

it('lists a program from top to bottom, and counts for each line how many frames end with it', () => {
  const lines = layOutPreview([
    session(
      'upper body',
      section('warm-up', {}, block('a', {}, set('one', row('r')), set('two', row('s')))),
      section('main', {}, block('b', {})),
    ),
    session('rest'),
  ])
  expect(lines.map(({ kind, place, depth, ends }) => [kind, place, depth, ends].join(' '))).toEqual([
    'session 0 1 0',
    'section 0 2 0',
    'block 0 3 0',
    'set 0 3 0',
    'set 1 3 2',
    'section 1 2 0',
    'block 0 3 0',
    'empty 0 3 3',
    'session 1 1 0',
    'empty 0 1 1',
  ])
})
