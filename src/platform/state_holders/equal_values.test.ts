import { expect, it } from 'vitest'
import { equalValues } from './equal_values'

class Money {
  constructor(readonly amount: number) {}

  equals(other: unknown) {
    return other instanceof Money && other.amount === this.amount
  }
}
class Handle {
  readonly id = 1
}
const handle = new Handle()

it.each<[a: unknown, same: unknown, other: unknown]>([
  [
    { a: 1, b: [2] },
    { b: [2], a: 1 },
    { a: 1, b: [3] },
  ],
  [{ a: undefined }, { a: undefined }, { b: undefined }],
  [[1, 2], [1, 2], [1]],
  [null, null, {}],
  [Number.NaN, Number.NaN, 0],
  [new Date(5), new Date(5), new Date(6)],
  [new Uint8Array([1]), new Uint8Array([1]), new Uint8Array([2])],
  [new Set(['a']), new Set(['a']), new Set(['b'])],
  [new Map([['a', { b: 1 }]]), new Map([['a', { b: 1 }]]), new Map([['a', { b: 2 }]])],
  [new Money(1), new Money(1), new Money(2)],
  [handle, handle, new Handle()],
  [[], [], {}],
])('%j equals %j, not %j', (a, same, other) => {
  expect([equalValues(a, same), equalValues(a, other), equalValues(other, a)]).toEqual([true, false, false])
})
