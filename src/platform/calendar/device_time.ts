/**
 * What the device's clock says: for the day and the hour as its user sees them, and for when something happened here.
 * The user can set it, so expiry and deadlines never ask it.
 */
export const deviceTime = (): Date => new Date()
