/** Whole numbers from 0 up to a limit, without it. */
export type Random = (limit: number) => number

/** The same numbers for the same seed, so that a failure can be looked at again. */
export function randomFrom(seed: number): Random {
  let state = seed + 1
  return (limit) => {
    state = (state * 48_271) % 2_147_483_647
    return state % limit
  }
}
