/*
 * Drives one ChatPresenceService through opening, scrolling and leaving two chats and switching
 * the account. Each step builds on the state that the one before has left, so their order matters.
 */
import { expect, it } from 'vitest'
import { ChatPresenceService } from './chat_presence_service'

it('takes a message for seen in the open chat of the account on screen, at its newest messages', () => {
  const accounts: { currentUserId: string | null } = { currentUserId: 'me' }
  const presence = new ChatPresenceService(accounts)
  const isSeen = (peerUserId: string) => presence.messageShouldBeMarkedSeen('me', peerUserId)
  expect(isSeen('sara')).toBe(false)
  const withSara = presence.enterChat('sara')
  const withReza = presence.enterChat('reza')
  expect([isSeen('sara'), isSeen('reza')]).toEqual([false, true])
  withReza.isScrolledUp = true
  expect(isSeen('reza')).toBe(false)
  presence.exitChat(withReza)
  expect([isSeen('sara'), isSeen('reza')]).toEqual([true, false])
  // Sara's chat is still entered here; only the account on screen differs.
  accounts.currentUserId = 'other'
  expect(isSeen('sara')).toBe(false)
  accounts.currentUserId = 'me'
  presence.exitChat(withSara)
  expect(isSeen('sara')).toBe(false)
})
