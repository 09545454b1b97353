import type { Result } from '@/core/errors/result'
import type { FileOperationMetadata } from '@/domain/media/file_operation'
import type { FileRequestSource } from '@/domain/media/file_request_source'

type TokenSource = (operation: FileOperationMetadata) => Promise<Result<string>>

/** Provides the short-lived tokens that some files need. They come from the service of the file's feature. */
export class FileAccessTokenResolver {
  private readonly sources = new Map<FileRequestSource, TokenSource>()

  /** Called by the features whose files need tokens, to say how these are requested. */
  register(requestSource: FileRequestSource, source: TokenSource): void {
    this.sources.set(requestSource, source)
  }

  /** Returns null for a file that needs no token. Tokens are not cached, because they expire soon. */
  async resolve(operation: FileOperationMetadata): Promise<Result<string | null>> {
    const source = operation.requiresAccessToken && this.sources.get(operation.requestSource)
    return source ? source(operation) : { ok: true, value: null }
  }
}
