export abstract class MonotonicClock {
  /** Whole milliseconds since an arbitrary moment. Setting the device's clock does not change them. */
  abstract readonly elapsedMilliseconds: number
}
