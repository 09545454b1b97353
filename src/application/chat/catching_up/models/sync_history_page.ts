import { boolean, integer, isTrue, type JsonReader, list, object, text } from '@/core/json/json_reader'
import type { HistoryMode } from '@/domain/chat/history/history_request'
import { readSyncPrivateMessages, type SyncPrivateMessages } from './sync_private_messages'

/** One page of a conversation's history, as the chat service answers it. */
export interface SyncHistoryPage {
  readonly messages: readonly (SyncPrivateMessages | null)[]
  readonly hasMore: boolean
  readonly mode: HistoryMode
  /** The device's database for which the page was requested. */
  readonly clientKeyNamespace: string | null
  readonly fromMessageId: string | null
  readonly beforeMessageId: string | null
  readonly snapshotUpperMessageId: string | null
  readonly nextCursorMessageId: string | null
  readonly pageIndex: number
  readonly continuationToken: string | null
  /** The service stopped looking before the page was full. */
  readonly scanIncomplete: boolean
  /** Messages from before the page, repeated to prove that there is no gap. */
  readonly overlapMessageIds: readonly string[]
}

const modes: readonly HistoryMode[] = ['latest', 'forward', 'backward', 'jump', 'catchup', 'history']

const readMode: JsonReader<HistoryMode> = (value) => modes.find((mode) => mode === value) ?? 'history'

export const readSyncHistoryPage = object<SyncHistoryPage>((field) => ({
  messages: field('messages', readSyncPrivateMessages, []),
  hasMore: field('hasMore', boolean, false),
  mode: field('mode', readMode),
  clientKeyNamespace: field('clientKeyNamespace', text, null),
  fromMessageId: field('fromMessageId', text, null),
  beforeMessageId: field('beforeMessageId', text, null),
  snapshotUpperMessageId: field('snapshotUpperMessageId', text, null),
  nextCursorMessageId: field('nextCursorMessageId', text, null),
  pageIndex: field('pageIndex', integer, 0),
  continuationToken: field('continuationToken', text, null),
  scanIncomplete: field('scanIncomplete', isTrue),
  overlapMessageIds: field('overlapMessageIds', list(text), []),
}))
