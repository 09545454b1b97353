import { debounce, type MonoTypeOperatorFunction, timer } from 'rxjs'

/**
 * Debounces a stream: emits the latest value once no other has followed for this time. Replaces `debounceTime`, which
 * reads the device's clock: if that is set back, `debounceTime` waits that much longer.
 */
export function afterPause<T>(milliseconds: number): MonoTypeOperatorFunction<T> {
  return debounce(() => timer(milliseconds))
}
