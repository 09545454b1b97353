/** Milliseconds until the service is asked again for a missing key. */
export const firstKeyPause = 5_000

/**
 * Exponential backoff, up to half a minute. `lacksKey`: see `DecryptedMessageResult`. If it is false, the service has
 * answered, so another try hardly ever helps: the pauses grow up to an hour.
 */
export const nextKeyPause = (pause: number, lacksKey = true): number =>
  Math.min(2 * pause, lacksKey ? 30_000 : 3_600_000)
