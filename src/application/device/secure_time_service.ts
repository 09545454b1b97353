/** The clock for expiry and deadlines: setting the device's clock back does not bring anything back. */
export abstract class SecureTimeService {
  /** Milliseconds since the epoch; never less than an earlier answer, also across starts. */
  abstract now(): number
}
