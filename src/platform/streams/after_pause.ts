import { debounce, type MonoTypeOperatorFunction, timer } from 'rxjs'

/**
 * The latest value, once none has followed for so many milliseconds. In place of `debounceTime`, which reads the
 * device's clock: when that is set back meanwhile, it waits for as long as the clock was ahead.
 */
export function afterPause<T>(milliseconds: number): MonoTypeOperatorFunction<T> {
  return debounce(() => timer(milliseconds))
}
