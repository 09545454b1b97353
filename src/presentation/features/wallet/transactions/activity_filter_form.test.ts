import { expect, it } from 'vitest'
import { rial } from '@/domain/payments/rial'
import { noFilter } from '@/domain/wallet/wallet_activity'
import { filterOf, formOf } from './activity_filter_form'

const empty = formOf(noFilter, String)
const [yesterday, today] = [new Date(2025, 2, 9), new Date(2025, 2, 10)]

it.each([
  [{}, {}],
  [{ search: ' ab ' }, { search: 'ab' }],
  [{ minimum: '0' }, { minimumRial: 0 }],
  [
    { minimum: '۱۲٬۰۰۰', maximum: '12000' },
    { minimumRial: 120_000, maximumRial: 120_000 },
  ],
  [
    { firstDay: today, lastDay: today },
    { firstDay: today, lastDay: today },
  ],
  [{ firstDay: today, lastDay: yesterday }, null],
  [{ minimum: '12', maximum: '11' }, null],
  [{ minimum: 'abc' }, null],
  [{ maximum: '1000000000000000' }, null],
])('%j in the form becomes the filter %j', (changes, wanted) => {
  expect(filterOf({ ...empty, ...changes })).toEqual(wanted && { ...noFilter, ...wanted })
})

it('shows the amounts of a filter in whole toman', () => {
  expect(formOf({ ...noFilter, minimumRial: rial(0), maximumRial: rial(15) }, String)).toEqual({
    ...empty,
    minimum: '0',
    maximum: '1',
  })
})
