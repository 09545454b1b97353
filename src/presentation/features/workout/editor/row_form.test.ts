import { expect, it } from 'vitest'
import { row } from '@/domain/workout/programs/test/sample_program'
import { type RowForm, rowFaults, rowFormOf, rowOfForm } from './row_form'

const form = rowFormOf(row('r'))

it.each<[keyof typeof rowFaults, Partial<RowForm>, string | null]>([
  ['targetValue', { targetValue: '' }, 'invalid_value'],
  ['targetValue', { targetValue: '0' }, 'invalid_value'],
  ['targetValue', { targetValue: '1.2.3' }, 'invalid_value'],
  ['targetValue', { targetValue: '۰٫۵' }, null],
  ['targetRepMin', { targetRepMin: '0' }, 'invalid_value'],
  ['targetRepMin', { targetRepMin: '2147483648' }, 'invalid_value'],
  ['targetRepMax', { targetRepMin: '12', targetRepMax: '8' }, 'invalid_reps'],
  ['targetRepMax', { targetRepMin: '8', targetRepMax: '8' }, null],
  ['loadValue', { loadType: 'percentage1rm', loadValue: '' }, 'invalid_value'],
  ['loadValue', { loadType: 'percentage1rm', loadValue: '150' }, 'invalid_value'],
  ['loadValue', { loadType: 'bodyweight_percentage', loadValue: '75' }, null],
  ['loadValue', { loadType: 'fixed', loadValue: '' }, null],
  ['loadValue', { loadType: 'fixed', loadValue: '150' }, null],
  ['targetRpe', { targetRpe: '0.5' }, 'invalid_value'],
  ['targetRpe', { targetRpe: '10' }, null],
  ['targetRir', { targetRir: '0' }, null],
  ['targetRir', { targetRir: '10.5' }, 'invalid_value'],
])('validates the fields of a row: %s of %o', (field, values, fault) => {
  expect(
    rowFaults[field]({ ...form, ...values })
      ?.split('.')
      .at(-1) ?? null,
  ).toBe(fault)
})

it('saves only the numbers that the chosen types use, even if others were typed before', () => {
  const written = { ...form, targetValue: '10', targetRepMin: '8', targetRepMax: '12', loadValue: '20' }
  expect(rowOfForm(row('r'), { ...written, targetType: 'repRange', loadType: 'bodyweight' })).toMatchObject({
    ...{ targetValue: null, targetRepMin: 8, targetRepMax: 12, loadValue: null },
    ...{ restSeconds: 0, notes: null },
  })
  expect(rowOfForm(row('r'), { ...written, loadType: 'fixed', notes: ' Slowly ' })).toMatchObject({
    ...{ targetValue: 10, targetRepMin: null, targetRepMax: null, loadValue: 20, notes: 'Slowly' },
  })
})

it('recognises types in capitals or small letters, and keeps unknown ones', () => {
  const { targetType, loadType } = rowFormOf(row('r', { targetType: 'REPRANGE', loadType: 'chains' }))
  expect([targetType, loadType]).toEqual(['repRange', 'chains'])
})
