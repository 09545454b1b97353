import type { JsonRecord } from '@/core/json/json_reader'
import type { Chat } from '@/domain/chat/chats/chat'
import type { RecoveredChat } from '@/domain/chat/chats/chat_repository'

/** How far a comparison of the chats with the server's list has come. The store itself reads only these two members. */
export type InboxCheckpoint = JsonRecord & {
  readonly run: string
  /** The database for which the checkpoint is valid. */
  readonly namespace: string
}

/** Some of the server's conversations, with the checkpoint that holds once they are stored. */
export interface RecoveredWindow {
  readonly accountId: string
  readonly chats: readonly RecoveredChat[]
  readonly checkpoint: InboxCheckpoint
}

/** If `isCurrent` returns false, `begin` and `storeWindow` store nothing and throw an `ObsoleteWorkException`. */
export abstract class InboxReconciliationStore {
  /** The checkpoint; an empty object when there is none. */
  abstract state(accountId: string): Promise<JsonRecord>
  /** Begins a comparison with the server's list. From then on, `storeWindow` refuses the windows of earlier ones. */
  abstract begin(accountId: string, checkpoint: InboxCheckpoint, isCurrent: () => boolean): Promise<void>
  /**
   * Merges the conversations into the stored chats and returns the merged chats. Conversations that the user has
   * cleared or deleted are left out until the server knows of that.
   */
  abstract storeWindow(window: RecoveredWindow, isCurrent: () => boolean): Promise<Chat[]>
  /** Returns `Chat.projectionVersion` by the peer's id: for the given peers (at most 30), or for all chats. */
  abstract projectionVersions(
    accountId: string,
    peerIds?: readonly string[],
  ): Promise<ReadonlyMap<string, number>>
}
