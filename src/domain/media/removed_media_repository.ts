import type { Observable } from 'rxjs'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { FileType } from './file_type'

export interface RemovedFile {
  readonly type: FileType
  readonly name: string
}

export interface RemovedMedia {
  readonly localId: number
  readonly message: PrivateMessage
  /** Null until `rememberFiles` has stored the files: the key that decrypts their names may be gone later. */
  readonly files: readonly RemovedFile[] | null
}

/** Messages that were removed from this device, while their files may still be there. */
export abstract class RemovedMediaRepository {
  /** Emits the accounts that have such messages: now, and after each change. */
  abstract watchAccounts(): Observable<readonly string[]>
  /** Returns up to 100 messages, ordered by their local ids. */
  abstract getRemoved(accountId: string, afterLocalId: number): Promise<RemovedMedia[]>
  abstract rememberFiles(removed: RemovedMedia, files: readonly RemovedFile[]): Promise<void>
  /** Forgets the message, because nothing is left to delete for it. */
  abstract acknowledge(removed: RemovedMedia): Promise<void>
  /**
   * Returns the users whose files may be needed on this device, by user id: the senders of stored messages with files,
   * and the accounts of this device. The value is true only if `getReferences` finds all messages with files of the
   * user.
   */
  abstract getSenders(): Promise<ReadonlyMap<string, boolean>>
  /**
   * Returns up to 100 messages that may show files of this sender, ordered by their local ids. Includes the messages of
   * all signed-in accounts, but no expired ones.
   */
  abstract getReferences(senderId: string, afterLocalId: number): Promise<PrivateMessage[]>
}
