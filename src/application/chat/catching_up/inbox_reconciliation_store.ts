import type { JsonRecord } from '@/core/json/json_reader'
import type { Chat } from '@/domain/chat/chats/chat'
import type { RecoveredChat } from '@/domain/chat/chats/chat_repository'

/** How far a comparison of the chats with the server's list has come. All else in it is for who compares. */
export type InboxCheckpoint = JsonRecord & {
  readonly run: string
  /** The database that it is true of. */
  readonly namespace: string
}

/** Some of the server's conversations, with the checkpoint that holds once they are stored. */
export interface InboxWindow {
  readonly accountId: string
  readonly chats: readonly RecoveredChat[]
  readonly checkpoint: InboxCheckpoint
}

/** Both writes store nothing and throw an `ObsoleteWorkException` when `isCurrent` has turned false. */
export abstract class InboxReconciliationStore {
  /** The checkpoint; an empty object when there is none. */
  abstract state(accountId: string): Promise<JsonRecord>
  /** Begins a run: the windows of all earlier ones are refused from then on. */
  abstract begin(accountId: string, checkpoint: InboxCheckpoint, isCurrent: () => boolean): Promise<void>
  /**
   * Merges the conversations into the chats and answers these as they are then. Those that the user has cleared or
   * deleted are left out until the server knows.
   */
  abstract storeWindow(window: InboxWindow, isCurrent: () => boolean): Promise<Chat[]>
  /** `Chat.projectionVersion` by peer: of at most 30 chats, or of all. */
  abstract projectionVersions(
    accountId: string,
    peerIds?: readonly string[],
  ): Promise<ReadonlyMap<string, number>>
}
