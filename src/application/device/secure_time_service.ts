/** The clock for expiry and deadlines. What has expired stays expired, even if the device's clock is set back. */
export abstract class SecureTimeService {
  /** Milliseconds since the epoch. Never goes back, except by a few minutes at most after a crash. */
  abstract now(): number
}
