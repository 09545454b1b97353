import type { EncryptionType } from '@/domain/keys/encryption_type'
import type { FileRequestSource } from './file_request_source'
import type { FileType } from './file_type'

/** Identifies a transfer, for example to follow its progress. */
export interface FileOperationKey {
  readonly requestSource: FileRequestSource
  /** Unique among the files of `requestSource`. For the file of a message, this is the message's local id. */
  readonly id: string
}

/** One file on its way to or from the file service. */
export interface FileOperationMetadata extends FileOperationKey {
  /** The account that transfers the file. */
  readonly accountId: string
  readonly ownerId: string
  readonly fileId: string
  readonly uploadSessionId: string | null
  readonly fileType: FileType
  readonly encryptionType: EncryptionType
  /** Whether the download needs a token, as for unencrypted files of others. See `FileAccessTokenResolver`. */
  readonly requiresAccessToken: boolean
  /** The id for which the token is requested, if it is not `id`. */
  readonly accessAttachmentId?: string
  readonly signal?: AbortSignal
}

export interface FileProgressEvent {
  readonly key: FileOperationKey
  readonly accountId: string
  readonly transferredBytes: number
  readonly totalBytes: number
  /** True in the last event of a successful transfer: the whole file has arrived. */
  readonly isCompleted: boolean
  readonly isCanceled: boolean
}

/** Returns the local id of the message whose file this is; null for other files, such as a video's thumbnail. */
export function localMessageIdOf({ requestSource, id }: FileOperationKey): number | null {
  return requestSource === 'privateMessageFile' && /^\d+$/.test(id) ? Number(id) : null
}
