import type { EncryptionType } from '@/domain/keys/encryption_type'
import type { FileRequestSource } from './file_request_source'
import type { FileType } from './file_type'

/** Names one transfer for everybody who follows, cancels or asks for it. */
export interface FileOperationKey {
  readonly requestSource: FileRequestSource
  /** What the file belongs to within its feature: for a chat's file the message's local id. */
  readonly id: string
}

/** One file on its way to or from the file service. */
export interface FileOperationMetadata extends FileOperationKey {
  /** The account that transfers it. */
  readonly accountId: string
  readonly ownerId: string
  readonly fileId: string
  readonly uploadSessionId: string | null
  readonly fileType: FileType
  readonly encryptionType: EncryptionType
  /** For files of others that are not sealed: see `FileAccessTokenResolver`. */
  readonly requiresAccessToken: boolean
  /** What the feature asks a token for, where that is not `id`. */
  readonly accessAttachmentId?: string
  /** Cancels the transfer. */
  readonly signal?: AbortSignal
}

export interface FileProgressEvent {
  readonly key: FileOperationKey
  readonly accountId: string
  readonly transferredBytes: number
  readonly totalBytes: number
  /** Once for each transfer, when the whole file is where it belongs. */
  readonly isCompleted: boolean
  readonly isCanceled: boolean
}

/** The message whose own file this is; null for all others, such as the picture that announces a video. */
export function localMessageIdOf({ requestSource, id }: FileOperationKey): number | null {
  return requestSource === 'privateMessageFile' && /^\d+$/.test(id) ? Number(id) : null
}
