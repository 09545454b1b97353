import { type ConversationSyncState, coversHistory } from '@/domain/chat/history/conversation_sync_state'
import { MessagePosition } from '@/domain/chat/messages/message_position'

export const historyCheckKey = (peerId: string) => `chat.historyCheck.${peerId}`

/** What a chat shows: its preview, how often that was edited, and the newest message that has come in. */
export interface HistoryProjection {
  readonly visible: string | null
  readonly revision: number
  readonly incoming: string | null
}

/** What a walk to the newest end of the history has found. */
export interface HistoryCheck {
  readonly projection: HistoryProjection | null
  /** The newest message of its last page, and how often that was edited. */
  readonly latest: string | null
  readonly latestRevision: number
  readonly incomingMax: string | null
}

export function readsNewestEnd(mode: string): boolean {
  return ['latest', 'forward', 'jump'].includes(mode)
}

/** Whether the walk accounts for all that the chat shows now, also for what has changed while it went on. */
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
