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
  /** Its files, once they are known: the key that tells them may be gone when they are deleted. */
  readonly files: readonly RemovedFile[] | null
}

/** Messages that have gone from this device while their files may still be here. */
export abstract class RemovedMediaRepository {
  /** The accounts that have some, now and after each change. */
  abstract watchAccounts(): Observable<readonly string[]>
  /** Up to 100, in the order of their local ids. */
  abstract getRemoved(accountId: string, afterLocalId: number): Promise<RemovedMedia[]>
  abstract rememberFiles(removed: RemovedMedia, files: readonly RemovedFile[]): Promise<void>
  /** The files are gone, or are somebody else's concern. */
  abstract acknowledge(removed: RemovedMedia): Promise<void>
  /**
   * Whose files may be needed here, by user id: those who have sent some to an account of this device, and these accounts
   * themselves. True where `getReferences` tells all of it.
   */
  abstract getSenders(): Promise<ReadonlyMap<string, boolean>>
  /** Up to 100 messages of any account that live and may show files of this sender, in the order of their local ids. */
  abstract getReferences(senderId: string, afterLocalId: number): Promise<PrivateMessage[]>
}
