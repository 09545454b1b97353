/*
 * Fixes the current time and the language, then checks the wording at the edges of each time span
 * and which state wins when several apply at once.
 */
import { expect, it } from 'vitest'
import { Translate } from '@/core/texts/translate'
import type { UserState } from '@/domain/presence/user_state'
import { describePresence } from './describe_presence'

/**
 * Months count from 0, so this is noon on 20 May 2024, local time. Seven days earlier is the 13
 * May expected below.
 */
const now = new Date(2024, 4, 20, 12).getTime()
const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

/**
 * Starts from a user who is offline, with known presence and no last visit; each case overrides
 * only what it is about.
 */
const describe = (state: Partial<UserState>) =>
  describePresence(
    {
      userId: 'sara',
      isOnline: false,
      lastSeen: null,
      hasBlockedMe: false,
      iBlockedPeer: null,
      isDeleted: false,
      keyVersion: null,
      blockVerified: true,
      presenceKnown: true,
      ...state,
    },
    now,
    new Translate('en'),
  )

// The negative age stands for a visit that lies in the future, as when two clocks differ.
it.each([
  [-minute, 'just now'],
  [59 * minute, '59 minutes ago'],
  [60 * minute, '1 hour ago'],
  [day - minute, '23 hours ago'],
  [day, 'Yesterday'],
  [2 * day - hour, 'Yesterday'],
  [2 * day, '2 days ago'],
  [7 * day - hour, '6 days ago'],
  [7 * day, '2024/05/13'],
])('describes a user who was last seen %i ms ago', (age, text) => {
  expect(describe({ lastSeen: now - age })?.text).toBe(`last seen ${text}`)
})

it.each<[Partial<UserState>, string | undefined]>([
  [{ isOnline: true }, 'Online'],
  [{ isOnline: true, hasBlockedMe: true }, 'long time ago'],
  [{ isOnline: true, hasBlockedMe: true, isDeleted: true }, 'Account deleted'],
  [{ hasBlockedMe: true, presenceKnown: false }, 'long time ago'],
  [{ iBlockedPeer: true, presenceKnown: false }, undefined],
])('describes %j as %s', (state, text) => {
  const described = describe(state)
  // A null description gives undefined and false here, so one comparison covers the unknown case
  // too.
  expect([described?.text, described?.isOnline ?? false]).toEqual([text, text === 'Online'])
})
