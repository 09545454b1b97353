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

interface Story {
  /** What has happened so far. */
  readonly steps: readonly string[]
  play(): Promise<void>
}

/** Plays a story with other chances each time. SEED=7 SEEDS=1 repeats the one that a failure names. */
export async function playStories(begin: (random: Random) => Story): Promise<void> {
  const first = Number(process.env.SEED ?? 0)
  for (let seed = first; seed < first + Number(process.env.SEEDS ?? 8); seed++) {
    const story = begin(randomFrom(seed))
    await story.play().catch((cause) => {
      throw new Error(`Seed ${seed}: ${story.steps.join(', ')}`, { cause })
    })
  }
}
