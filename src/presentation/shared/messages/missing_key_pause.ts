/** Milliseconds until the service is asked again for a missing key. */
export const firstKeyPause = 5_000

/** Exponential backoff. */
export const nextKeyPause = (pause: number): number => Math.min(2 * pause, 30_000)
