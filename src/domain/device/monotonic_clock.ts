export abstract class MonotonicClock {
  /** Whole milliseconds since some moment before this run; setting the device's clock changes nothing. */
  abstract readonly elapsedMilliseconds: number
}
