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
    'there is more before the message that was jumped to',
    { ...ended, page: page({ mode: 'jump', hasMore: true }) },
    false,
    'idle',
  ],
  [
    'the server stopped early and messages are missing',
    { ...ended, page: page({ scanIncomplete: true }) },
    true,
    'incomplete',
  ],
  ['the server stopped early', { ...ended, page: page({ scanIncomplete: true }) }, false, 'failed'],
  ['it failed', { ...ended, failed: true }, false, 'failed'],
  ['the peer blocks the user', { ...ended, failed: true, stillBlocked: true }, true, 'idle'],
])('if %s, the outcome of a request is $3', (_, update, isRecoveryNeeded, status) => {
  expect(outcomeOfRequest(update, isRecoveryNeeded).status).toBe(status)
})

const request: ActiveHistoryRequest = { kind: 'newer', isInBackground: false, isRecovering: true }
const idle = { outcome: { status: 'idle', isInBackground: false }, active: null } as const
const failed = { status: 'failed', isInBackground: true } as const
const incomplete = { status: 'incomplete', isInBackground: false } as const

it.each([
  ['missing messages are being fetched', { ...idle, active: request, isRecoveryNeeded: true }, 'loading'],
  ['a request only checks for new messages', { ...idle, active: request }, 'idle'],
  [
    'older messages are being fetched',
    { outcome: incomplete, active: { ...request, kind: 'older' } as const },
    'incomplete',
  ],
  ['a background check has failed', { ...idle, outcome: failed }, 'idle'],
  ['a check failed and messages are missing', { ...idle, outcome: failed, isRecoveryNeeded: true }, 'failed'],
  ['there is more, but the user has scrolled up', { ...idle, outcome: incomplete, isScrollUp: true }, 'idle'],
])('while %s, the status to show is $2', (_, facts, shown) => {
  expect(newerHistoryToShow({ isRecoveryNeeded: false, isScrollUp: false, ...facts })).toBe(shown)
})
