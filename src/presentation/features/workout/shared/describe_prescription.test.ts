import { expect, it } from 'vitest'
import { Translate } from '@/core/texts/translate'
import type { WorkoutSetRow } from '@/domain/workout/programs/program_tree'
import { row } from '@/domain/workout/programs/test/sample_program'
import { describePrescription } from './describe_prescription'
import { formatWorkoutDuration } from './format_workout_duration'

const english = new Translate('en')
const plain = { targetType: 'reps', targetValue: 10, loadType: 'none', loadValue: null }

it.each<[Partial<WorkoutSetRow>, Parameters<typeof describePrescription>[2], string]>([
  [{ targetType: 'repRange', targetRepMin: 8 }, {}, '8–– reps'],
  [{ targetType: 'time', targetValue: 45 }, {}, '45 seconds'],
  [{ targetType: 'time', targetValue: 37.5 }, {}, '37.5 seconds'],
  [{ targetType: 'distance', targetValue: 1 }, {}, '1 metre'],
  [{ targetType: 'emom', targetValue: 1 }, {}, 'Every minute on the minute (EMOM) · 1 minute'],
  [{ targetType: 'laps' }, {}, 'laps'],
  [{ loadType: 'fixed', loadValue: 22.5 }, {}, '10 reps | Fixed weight: 22.5 kg'],
  [{ loadType: 'bodyweight' }, {}, '10 reps | Bodyweight'],
  [{ loadType: 'chains', loadValue: 12 }, {}, '10 reps | No load: 12'],
  [
    { loadType: 'percentage1rm', loadValue: 75 },
    { load: { weightKg: 82.5, missing: null } },
    '10 reps | % of 1RM: 75% | Calculated load: 82.5 kg',
  ],
  [
    { loadType: 'percentage1rm', loadValue: 75 },
    { load: { weightKg: null, missing: 'oneRepMax' } },
    '10 reps | % of 1RM: 75% | No 1RM is recorded for this load',
  ],
  [
    { targetRpe: 8, targetRir: 2, restSeconds: 90, notes: ' Slowly ' },
    { restLabel: 'workout.rows.rest_set' },
    '10 reps | RPE 8 | RIR 2 | Rest after set: 1:30 | Has notes',
  ],
])('describes %o', (values, description, expected) => {
  expect(describePrescription(english, { ...row('a'), ...plain, ...values }, description).join(' | ')).toBe(
    expected,
  )
})

it('writes durations in the digits of the language', () => {
  expect([-5, 5, 600].map((seconds) => formatWorkoutDuration(seconds, 'en'))).toEqual([
    '0:00',
    '0:05',
    '10:00',
  ])
  expect(formatWorkoutDuration(90, 'fa')).toBe('۱:۳۰')
})
