const firstDelay = 5_000
const longestDelay = 60_000

/** Work that answers whether something is left over, and is then done again, ever more slowly. */
export function retrying(
  work: () => Promise<boolean>,
  runLater: (delay: number) => void,
): () => Promise<void> {
  let failures = 0
  return async () => {
    failures = (await work()) ? failures + 1 : 0
    if (failures > 0) runLater(Math.min(firstDelay * failures, longestDelay))
  }
}
