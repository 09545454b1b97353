import { type ConversationSyncState, coversHistory } from '@/domain/chat/history/conversation_sync_state'
import { MessagePosition } from '@/domain/chat/messages/message_position'

export const historyCheckKey = (peerId: string) => `chat.historyCheck.${peerId}`

/** What a chat shows: the message in its preview, how often that was edited, and the newest message from the peer. */
export interface HistoryProjection {
  readonly visible: string | null
  readonly revision: number
  readonly incoming: string | null
}

/** The result of fetching history up to the newest message. */
export interface HistoryCheck {
  readonly projection: HistoryProjection | null
  /** The newest message of the last page, and how often it was edited. */
  readonly latest: string | null
  readonly latestRevision: number
  readonly incomingMax: string | null
}

export function readsNewestEnd(mode: string): boolean {
  return ['latest', 'forward', 'jump'].includes(mode)
}

/** Whether the fetched history contains all that the chat shows now, even if the chat has changed since the request. */
export function explainsProjection(
  check: HistoryCheck,
  current: HistoryProjection | null,
  state: ConversationSyncState,
): boolean {
  if (!current) return true
  const { projection: start, incomingMax, latest, latestRevision } = check
  if (MessagePosition.later(incomingMax, current.incoming) !== incomingMax) return false
  if (current.visible === null) return (start?.visible ?? null) === null
  if (!coversHistory(state, current.visible)) return false
  const isAsBefore = current.visible === start?.visible && start.revision >= current.revision
  return isAsBefore || (current.visible === latest && latestRevision >= current.revision)
}
