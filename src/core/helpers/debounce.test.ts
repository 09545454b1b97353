/*
 * Checks the debounce as a bloc uses it, on fake timers, so that the 700 ms pass without waiting.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { Bloc } from '@/platform/bloc/bloc'
import { debounce } from './debounce'

class QueryChanged {
  constructor(readonly text: string) {}
}

class SearchBloc extends Bloc<QueryChanged, string[]> {
  constructor() {
    super([])
    // Appends instead of replacing, so an event handled too often or too early would show in the
    // state.
    this.on(QueryChanged, ({ text }) => this.emit([...this.state, text]), { shape: debounce })
  }
}

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('handles the last event of a burst 700 ms later, and none after closing', () => {
  const bloc = new SearchBloc()
  for (const text of ['a', 'ab', 'abc']) {
    bloc.add(new QueryChanged(text))
    vi.advanceTimersByTime(300)
  }
  // The last event came at 600 ms and the clock stands at 900, so it is due at 1300; this stops at
  // 1299.
  vi.advanceTimersByTime(399)
  expect(bloc.state).toEqual([])
  vi.advanceTimersByTime(1)
  expect(bloc.state).toEqual(['abc'])

  bloc.add(new QueryChanged('abcd'))
  bloc.close()
  vi.advanceTimersByTime(700)
  expect(bloc.state).toEqual(['abc'])
})
