/** Returns a whole number from 0 to `limit` - 1. */
export type Random = (limit: number) => number

/** Returns the same sequence of numbers for the same seed, so that a failure can be reproduced. */
export function randomFrom(seed: number): Random {
  let state = seed + 1
  return (limit) => {
    state = (state * 48_271) % 2_147_483_647
    return state % limit
  }
}

interface Story {
  /** The steps so far, for the message of a failure. */
  readonly steps: readonly string[]
  play(): Promise<void>
}

/**
 * Runs a story, which is a test of random steps, with several seeds. A failure names its seed, for example 7, and
 * SEED=7 SEEDS=1 then repeats only this one.
 */
export async function playStories(begin: (random: Random) => Story): Promise<void> {
  const first = Number(process.env.SEED ?? 0)
  for (let seed = first; seed < first + Number(process.env.SEEDS ?? 8); seed++) {
    const story = begin(randomFrom(seed))
    await story.play().catch((cause) => {
      throw new Error(`Seed ${seed}: ${story.steps.join(', ')}`, { cause })
    })
  }
}
