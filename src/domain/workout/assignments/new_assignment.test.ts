import { expect, it } from 'vitest'
import { commissionOf } from './new_assignment'

it.each([
  [1_000_000, 12.5, 125_000],
  [3, 10, 1],
  [1, 100, 1],
  [10, 150, 10],
  [15, 10, 2],
  [0, 10, 0],
  [500, 0, 0],
  // The amount times the rate in hundredths of a percent is larger than a number can hold exactly.
  [9_999_999_999_999, 12.34, 1_234_000_000_000],
])('of %i toman at %d % the platform takes %i', (amount, rate, share) => {
  expect(commissionOf(amount, rate)).toBe(share)
})
