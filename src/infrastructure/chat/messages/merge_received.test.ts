/*
 * Checks `mergeReceived` with a table of stored rows, arriving copies and expected changes. Each
 * case runs twice on the same two rows, once as a new delivery and once as a part of the history;
 * where the results differ, a fifth element gives the one for the history. The base row is an
 * unseen message of the peer without a lifetime, and a case overrides only the columns it is
 * about.
 */
import { expect, it } from 'vitest'
import type {
  NewPrivateMessage,
  PrivateMessageChanges,
  PrivateMessageRow,
} from '@/infrastructure/database/tables/private_messages'
import {
  accountId,
  peerId,
  receivedMessage,
  sentAt,
  timedPayload,
} from '@/infrastructure/database/test/sample_messages'
import { mergeReceived } from './merge_received'

const now = sentAt(100)
/**
 * With a lifetime of 30 seconds, a message seen at this time still has 25 seconds left at `now`.
 */
const seen = now - 5_000

const timedText = (letter: string) => JSON.stringify(timedPayload(letter))

const timed = { ttl_seconds: 30, value: timedText('a') }
/**
 * Turns the base row into a message that the user has sent, which leads its receipts to
 * `outgoingSeen`.
 */
const own = { sender_id: accountId, receiver_id: peerId }
const laterEdit = { revision: 2, value: timedText('b'), edited_at: 9 }

// An empty object means that the row stays as it is. For a message without a lifetime, a stored
// receipt of 5 is replaced only by the history. For a timed message of the peer the first receipt
// counts: 5 plus 30 seconds gives 30_005 whatever a later copy says, and only the missing
// `delivered_at` is filled in. An edit at exactly `expires_at` is already too late.
it.each<
  [
    name: string,
    stored: Partial<PrivateMessageRow>,
    copy: Partial<NewPrivateMessage>,
    changes: PrivateMessageChanges,
    history?: PrivateMessageChanges,
  ]
>([
  ['the same again', {}, {}, {}],
  [
    'a later text',
    { revision: 1 },
    { revision: 2, value: 'b', edited_at: 9 },
    { revision: 2, value: 'b', edited_at: 9 },
  ],
  ['an earlier text', { revision: 2 }, { revision: 1, value: 'b' }, {}],
  ['a revision that no number can hold', {}, { revision: 1e300, value: 'b' }, {}],
  ['a receipt', {}, { seen_at: seen }, { seen_at: seen, status: 4 }],
  ['another receipt', { seen_at: 5, status: 4 }, { seen_at: seen }, {}, { seen_at: seen, status: 4 }],
  ['a copy without a receipt', { seen_at: seen, status: 4 }, { status: 2 }, {}],
  ['an impossible receipt', {}, { seen_at: 1e300 }, {}],
  ['an edit of a timed text', timed, { ...timed, ...laterEdit }, laterEdit],
  ['an edit after its time', { ...timed, expires_at: now }, { ...timed, ...laterEdit }, {}],
  ['an edit that makes it live longer', timed, { ...laterEdit, ttl_seconds: 60 }, {}],
  ['an edit of a timed picture', { ...timed, type: 2 }, { ...timed, ...laterEdit, type: 2 }, {}],
  [
    'a receipt for a timed message of the peer',
    timed,
    { ...timed, seen_at: seen },
    { seen_at: seen, delivered_at: seen, status: 4, expires_at: seen + 30_000 },
  ],
  [
    'a later receipt for it',
    { ...timed, seen_at: 5, expires_at: 30_005, status: 4 },
    { ...timed, seen_at: seen },
    { seen_at: 5, delivered_at: seen, status: 4, expires_at: 30_005 },
  ],
  [
    'a receipt for an own timed message',
    { ...timed, ...own },
    { ...timed, seen_at: seen },
    { seen_at: seen, status: 4, expires_at: seen + 30_000 },
  ],
  ['a second one', { ...timed, ...own, seen_at: 5, status: 4 }, { ...timed, seen_at: seen }, {}],
])('merges %s into a stored message', (_, columns, copy, changes, history = changes) => {
  // These columns have to be null and not undefined, because the code compares with null: an
  // undefined `ttl_seconds` would send the row down the path for timed messages.
  const nothing = {
    edited_at: null,
    delivery_synced_at: null,
    ttl_seconds: null,
    expires_at: null,
    delivered_at: null,
  }
  const stored = {
    ...receivedMessage(1),
    ...nothing,
    id: 1,
    revision: 0,
    workspace_id: null,
    seen_at: null,
    seen_synced_at: null,
    reply_stub: null,
    ...columns,
  } as PrivateMessageRow
  const received = receivedMessage(1, copy)
  expect(mergeReceived(stored, received, { now, fromHistory: false })).toEqual(changes)
  expect(mergeReceived(stored, received, { now, fromHistory: true })).toEqual(history)
})
