/**
 * What the device's clock says: for the day and the hour as its user sees them, and for when something happened here.
 * The user can set it, so what must not come back never asks it.
 */
export const deviceTime = (): Date => new Date()

/**
 * The same in milliseconds, for deadlines of which a service has the last word. A date that was wrong for a while does not
 * outlast its correction.
 */
export const deviceClock = { now: (): number => deviceTime().getTime() } as const
