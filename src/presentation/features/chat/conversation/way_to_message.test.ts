import { expect, it } from 'vitest'
import { initialState } from '../private_message_state'
import { shownMessage } from '../test/shown_message'
import { WayToMessage } from './way_to_message'

it('finds a message that is in the list already, even if the older ones above it do not load', async () => {
  const messages = [3, 2, 1].map((n) => shownMessage(n))
  const chat = {
    state: { ...initialState, messages, olderHistory: 'more' as const },
    patch: () => {},
    begin: () => () => true,
  }
  const way = new WayToMessage(chat, { load: () => new Promise(() => {}) })
  expect(await way.find(({ localId }) => localId === 2)).toBe(messages[1])
})
