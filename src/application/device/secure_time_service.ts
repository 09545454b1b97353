/** The clock for expiry and deadlines. What has expired stays expired, even if the device's clock is set back. */
export abstract class SecureTimeService {
  /** Milliseconds since the epoch. Never less than an earlier result, not even after a restart. */
  abstract now(): number
}
