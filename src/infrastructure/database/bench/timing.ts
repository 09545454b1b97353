/** Returns the duration in milliseconds. */
export async function time(work: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await work()
  return performance.now() - start
}

/** Returns the 5th percentile of the times: the duration while the computer does little else. */
export function undisturbed(times: number[]): number {
  return times.sort((a, b) => a - b)[Math.floor(times.length / 20)] ?? Number.NaN
}
