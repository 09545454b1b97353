/**
 * The time of the device's clock: for showing the day and the hour, and for noting when something happened on this
 * device. Users can set this clock back, so whatever has to stay expired uses `SecureTimeService` instead.
 */
export const deviceTime = (): Date => new Date()

/**
 * The device's time in milliseconds since 1970, for comparisons with the times of a back-end service, such as deadlines
 * on which the service has the last word. Unlike `SecureTimeService`, it is right again as soon as the user corrects a
 * wrong date.
 */
export const deviceClock = { now: (): number => deviceTime().getTime() } as const
