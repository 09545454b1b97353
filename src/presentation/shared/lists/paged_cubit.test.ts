import { expect, it } from 'vitest'
import { ForbiddenFailure, NetworkFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import { PagedCubit } from './paged_cubit'

type Answer = Result<Page<string>>

/** A list whose requests wait until the test answers them, in any order. */
function openList() {
  const requests: { asked: string; answer: (answer: Answer) => Promise<void> }[] = []
  const list = new PagedCubit<string, string>({
    query: '',
    keyOf: (item) => item,
    fetch: (query, cursor) =>
      new Promise<Answer>((resolve) => {
        const answer = async (value: Answer) => {
          resolve(value)
          await new Promise((done) => setTimeout(done))
        }
        requests.push({ asked: `${query}:${cursor}`, answer })
      }),
  })
  const page = (items: string, next: string | null = null) => success({ items: [...items], next })
  /** What was stored, and the way to answer later. */
  const stored = (items: string, next: string | null = null) => {
    let come: (answer: Answer) => void = () => {}
    const later = new Promise<Answer>((resolve) => {
      come = resolve
    })
    const answer = async (value: Answer) => {
      come(value)
      await new Promise((done) => setTimeout(done))
    }
    return { page: { ...page(items, next), later }, answer }
  }
  const asked = () => requests.map((request) => request.asked)
  const answer = (index: number, value: Answer) => requests[index]?.answer(value)
  return { list, page, stored, asked, answer }
}

it('puts pages together, each item once and as it came last', async () => {
  const { list, page, answer, asked } = openList()
  void list.load()
  await answer(0, page('ab', '2'))
  void list.loadMore()
  void list.loadMore()
  await answer(1, page('bc'))
  void list.loadMore()
  expect(asked()).toEqual([':null', ':2'])
  expect(list.state).toMatchObject({ items: ['a', 'b', 'c'], loading: null, hasMore: false })
})

it('forgets late answers to an earlier question', async () => {
  const { list, page, answer } = openList()
  void list.load()
  void list.ask('x')
  await answer(1, page('x'))
  await answer(0, page('ab', '2'))
  expect(list.state).toMatchObject({ query: 'x', items: ['x'], hasMore: false })
})

it('goes back to what it showed when another question gets no answer', async () => {
  const { list, page, answer, asked } = openList()
  void list.load()
  await answer(0, page('a', '2'))
  void list.ask('x', { keepsOld: true })
  expect(list.state).toMatchObject({ query: 'x', items: [], loading: 'first' })
  await answer(1, failed(new NetworkFailure()))
  expect(list.state).toMatchObject({ query: '', items: ['a'], loading: null, hasMore: true })
  expect(list.state.failure).not.toBeNull()
  void list.retry()
  void list.loadMore()
  expect(asked()).toEqual([':null', 'x:null', ':null'])
})

it('repeats the request that failed, and keeps what it shows meanwhile', async () => {
  const { list, page, answer, asked } = openList()
  void list.load()
  await answer(0, page('a', '2'))
  void list.loadMore()
  await answer(1, failed(new NetworkFailure()))
  expect(list.state).toMatchObject({ items: ['a'], loading: null, hasMore: true })
  void list.retry()
  expect(list.state).toMatchObject({ items: ['a'], loading: 'more', failure: null })
  await answer(2, page('b'))
  expect(asked()).toEqual([':null', ':2', ':2'])
  expect(list.state.items).toEqual(['a', 'b'])
})

it('goes on behind an empty page until there is something or the end', async () => {
  const { list, page, answer, asked } = openList()
  void list.load()
  await answer(0, page('', '2'))
  expect(list.state.loading).toBe('first')
  await answer(1, page('b', '3'))
  expect(list.state).toMatchObject({ items: ['b'], hasMore: true })
  expect(asked()).toEqual([':null', ':2'])
})

it('ends at a page that names itself as the next one', async () => {
  const { list, page, answer } = openList()
  void list.load()
  await answer(0, page('a', '2'))
  void list.loadMore()
  await answer(1, page('b', '2'))
  expect(list.state).toMatchObject({ items: ['a', 'b'], hasMore: false })
})

it('shows what was stored until the answer comes, and goes on behind that one', async () => {
  const { list, page, answer, asked, stored } = openList()
  void list.load()
  const late = stored('ab', '2')
  await answer(0, late.page)
  expect(list.state).toMatchObject({ items: ['a', 'b'], loading: null })
  void list.loadMore()
  await late.answer(page('xa', '3'))
  expect(list.state.items).toEqual(['x', 'a'])
  await answer(1, page('b'))
  expect([list.state.items, asked()]).toEqual([
    ['x', 'a', 'b'],
    [':null', ':3'],
  ])
})

it('reads the answer itself to its end before it goes on behind it, also when that is shorter than what was stored', async () => {
  const { list, page, answer, asked, stored } = openList()
  void list.load()
  const late = stored('abc', '2')
  await answer(0, late.page)
  await late.answer(page('ax', '3'))
  void list.loadMore()
  expect(asked()).toEqual([':null', ':3'])
  await answer(1, page('y', '4'))
  expect(list.state.items).toEqual(['a', 'x', 'y'])
  const more = stored('zb', '5')
  await answer(2, more.page)
  await more.answer(page('z'))
  expect(list.state).toMatchObject({ items: ['a', 'x', 'y', 'z'], hasMore: false })
})

it('says that it waits before it goes on behind a stored page, and goes on also when no answer comes', async () => {
  const { list, page, answer, asked, stored } = openList()
  void list.load()
  const late = stored('a', '2')
  await answer(0, late.page)
  void list.loadMore()
  expect(list.state.loading).toBe('more')
  await late.answer(failed(new NetworkFailure()))
  expect(asked()).toEqual([':null', ':2'])
  await answer(1, page('b'))
  expect(list.state).toMatchObject({ items: ['a', 'b'], loading: null, hasMore: false })
})

it('takes a late refusal for an answer', async () => {
  const { list, answer, stored } = openList()
  void list.load()
  const late = stored('a')
  await answer(0, late.page)
  await late.answer(failed(new ForbiddenFailure()))
  expect(list.state).toMatchObject({ items: ['a'], loading: null, failure: { name: 'ForbiddenFailure' } })
})

it('takes a late answer for nothing else than it was asked for, and does not call an empty store an empty list', async () => {
  const { list, page, answer, stored } = openList()
  void list.load()
  const late = stored('a')
  await answer(0, late.page)
  void list.ask('x')
  const empty = stored('')
  await answer(1, empty.page)
  await late.answer(page('b'))
  expect(list.state).toMatchObject({ items: [], loading: 'first' })
  await empty.answer(failed(new NetworkFailure()))
  expect(list.state).toMatchObject({ items: [], loading: null, failure: null })
})

it('shows again what was taken out once another question was asked', async () => {
  const { list, page, answer } = openList()
  void list.load()
  await answer(0, page('ab'))
  list.change('a', () => null)
  void list.load()
  await answer(1, page('ab'))
  expect(list.state.items).toEqual(['b'])
  void list.ask('x')
  await answer(2, page('a'))
  expect(list.state.items).toEqual(['a'])
})

it('keeps the rest of a very long list after a refresh, as long as more follows', async () => {
  const { list, answer } = openList()
  const rows = (from: number, to: number, next: string | null) =>
    success({ items: Array.from({ length: to - from }, (_, place) => `${from + place}`), next })
  void list.load()
  await answer(0, rows(0, 100, '2'))
  void list.loadMore()
  await answer(1, rows(100, 150, '3'))
  void list.load()
  await answer(2, rows(0, 100, '2'))
  expect([list.state.items.length, list.state.hasMore]).toEqual([150, true])
  void list.load()
  await answer(3, rows(0, 100, null))
  expect([list.state.items.length, list.state.hasMore]).toEqual([100, false])
})

it('is as long after a refresh as it was: who comes back to it finds their place', async () => {
  const { list, page, answer, asked } = openList()
  void list.load()
  await answer(0, page('ab', '2'))
  void list.loadMore()
  await answer(1, page('cd', '3'))
  void list.load()
  await answer(2, page('xa', '2'))
  expect(list.state).toMatchObject({ items: ['a', 'b', 'c', 'd'], loading: 'refresh' })
  await answer(3, page('bc', '3'))
  expect(list.state).toMatchObject({ items: ['x', 'a', 'b', 'c'], loading: null, hasMore: true })
  expect(asked()).toEqual([':null', ':2', ':null', ':2'])
})
