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
  /** Returns a stored page, and a function that delivers the service's own answer later. */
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

it('puts pages together, with each item once and in its latest version', async () => {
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

it('ignores late answers to an earlier query', async () => {
  const { list, page, answer } = openList()
  void list.load()
  void list.ask('x')
  await answer(1, page('x'))
  await answer(0, page('ab', '2'))
  expect(list.state).toMatchObject({ query: 'x', items: ['x'], hasMore: false })
})

it('goes back to the previous query and its items when another query fails', async () => {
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

it('requests further pages after an empty one, until there are items or the list ends', async () => {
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

it('shows stored items until the service answers, and loads more from where that answer ends', async () => {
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

it('replaces all stored items by the answer of the service before it loads more, even if that answer is shorter', async () => {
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

it('shows that it is loading more while it waits for the answer to a stored page, and goes on even if that request fails', async () => {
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

it('reports a refusal that comes after stored items', async () => {
  const { list, answer, stored } = openList()
  void list.load()
  const late = stored('a')
  await answer(0, late.page)
  await late.answer(failed(new ForbiddenFailure()))
  expect(list.state).toMatchObject({ items: ['a'], loading: null, failure: { name: 'ForbiddenFailure' } })
})

it('ignores a late answer to an earlier query, and waits for the service if nothing was stored', async () => {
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

it('shows a removed item again if another query returns it', async () => {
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

it('keeps the end of a very long list after a refresh, unless the refreshed list ends earlier', async () => {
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

it('has as many items after a refresh as before, so that the user finds their place again', async () => {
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
