/** Before the service is asked again for a key that did not come, in milliseconds. */
export const firstKeyPause = 5_000

/** More and more slowly, but at least once a minute. */
export const nextKeyPause = (pause: number): number => Math.min(2 * pause, 30_000)
