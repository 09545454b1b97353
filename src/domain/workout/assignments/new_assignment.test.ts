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
  // More than a number holds exactly, on the way.
  [9_999_999_999_999, 12.34, 1_234_000_000_000],
])('of %i toman at %d % takes %i', (amount, rate, share) => {
  expect(commissionOf(amount, rate)).toBe(share)
})
