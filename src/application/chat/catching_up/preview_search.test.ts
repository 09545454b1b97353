import { expect, it } from 'vitest'
import { readConversationHydrate } from './models/sync_conversation'
import { PreviewSearch } from './preview_search'

const told = (previewCursor: string | null, previewSnapshot = 's') =>
  readConversationHydrate({
    withId: 'a',
    conversationType: 1,
    previewIncomplete: previewCursor !== null,
    previewCursor,
    previewSnapshot,
  })

/** Each question is answered with the next of these cursors; null means that the preview was found. */
function searching(places: ConstructorParameters<typeof PreviewSearch>[0], ...cursors: (string | null)[]) {
  const asked: string[] = []
  const search = new PreviewSearch(places, async (_, cursor) => {
    asked.push(cursor)
    const next = cursors.shift()
    if (next === undefined) throw new Error('No answer')
    return { conversations: [told(next)] }
  })
  return { asked, search }
}

it('continues the search until the preview is found', async () => {
  const { asked, search } = searching({}, '2', null)
  expect((await search.complete(told('1'))).previewIncomplete).toBe(false)
  expect([asked, search.places]).toEqual([['1', '2'], {}])
})

it('continues an interrupted search from the same place, but only in the same snapshot', async () => {
  const known = { a: { cursor: '5', snapshot: 's' } }
  const { asked, search } = searching(known, '6')
  await search.complete(told('1'))
  // A service that does not answer is not asked again.
  expect([asked, search.places]).toEqual([['5', '6'], { a: { cursor: '6', snapshot: 's' } }])
  await search.complete(told('1'))
  expect(asked).toHaveLength(2)

  const anew = searching(known, null)
  await anew.search.complete(told('1', 't'))
  expect(anew.asked).toEqual(['1'])
})

it('ends a search that returns to the same place, and still finds other previews', async () => {
  const { asked, search } = searching({}, '1', null)
  expect((await search.complete(told('1'))).previewIncomplete).toBe(true)
  expect([asked, search.places]).toEqual([['1'], { a: { cursor: null, snapshot: 's' } }])
  expect((await search.complete(told('2'))).previewIncomplete).toBe(false)
})
