import { expect, it } from 'vitest'
import type { LoadedHistoryPage } from '@/application/chat/catching_up/history_pages'
import type { ActiveHistoryRequest } from '@/application/chat/catching_up/history_update'
import { newerHistoryToShow, outcomeOfRequest } from './newer_history'

type Page = Pick<LoadedHistoryPage, 'mode' | 'hasMore' | 'scanIncomplete'>
const page = (values: Partial<Page> = {}): Page => ({
  mode: 'forward',
  hasMore: false,
  scanIncomplete: false,
  ...values,
})
const ended = { failed: false, isInBackground: false, page: null, stillBlocked: null }

it.each([
  ['the end was reached', { ...ended, page: page() }, false, 'idle'],
  ['there is more', { ...ended, page: page({ hasMore: true }) }, false, 'incomplete'],
  [
    'there is more before what was leapt to',
    { ...ended, page: page({ mode: 'jump', hasMore: true }) },
    false,
    'idle',
  ],
  [
    'the server gave up on something that is there',
    { ...ended, page: page({ scanIncomplete: true }) },
    true,
    'incomplete',
  ],
  ['the server gave up on nothing', { ...ended, page: page({ scanIncomplete: true }) }, false, 'failed'],
  ['it failed', { ...ended, failed: true }, false, 'failed'],
  ['the peer blocks the user', { ...ended, failed: true, stillBlocked: true }, true, 'idle'],
])('a request after which %s', (_, update, isRecoveryNeeded, status) => {
  expect(outcomeOfRequest(update, isRecoveryNeeded).status).toBe(status)
})

const request: ActiveHistoryRequest = { kind: 'newer', isInBackground: false, isRecovering: true }
const idle = { outcome: { status: 'idle', isInBackground: false }, active: null } as const
const failed = { status: 'failed', isInBackground: true } as const
const incomplete = { status: 'incomplete', isInBackground: false } as const

it.each([
  ['much is on its way', { ...idle, active: request, isRecoveryNeeded: true }, 'loading'],
  ['it is only looked whether there is something', { ...idle, active: request }, 'idle'],
  [
    'older messages are fetched',
    { outcome: incomplete, active: { ...request, kind: 'older' } as const },
    'incomplete',
  ],
  ['a look that nobody asked for has failed', { ...idle, outcome: failed }, 'idle'],
  ['it has failed and something is missing', { ...idle, outcome: failed, isRecoveryNeeded: true }, 'failed'],
  ['there is more, and the user reads elsewhere', { ...idle, outcome: incomplete, isScrollUp: true }, 'idle'],
])('while %s', (_, facts, shown) => {
  expect(newerHistoryToShow({ isRecoveryNeeded: false, isScrollUp: false, ...facts })).toBe(shown)
})
