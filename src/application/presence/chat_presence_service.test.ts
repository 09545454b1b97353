import { expect, it } from 'vitest'
import { ChatPresenceService } from './chat_presence_service'

it('only the chat that was opened last is in front, for the account on screen', () => {
  const accounts: { currentUserId: string | null } = { currentUserId: 'me' }
  const presence = new ChatPresenceService(accounts)
  const isInFront = (peerUserId: string) => presence.isInFront('me', peerUserId)
  expect(isInFront('sara')).toBe(false)
  const withSara = presence.enterChat('sara')
  const withReza = presence.enterChat('reza')
  expect([isInFront('sara'), isInFront('reza')]).toEqual([false, true])
  presence.exitChat(withReza)
  expect([isInFront('sara'), isInFront('reza')]).toEqual([true, false])
  accounts.currentUserId = 'other'
  expect(isInFront('sara')).toBe(false)
  accounts.currentUserId = 'me'
  presence.exitChat(withSara)
  expect(isInFront('sara')).toBe(false)
})
