import type { Result } from '@/core/errors/result'
import type { FileOperationMetadata } from '@/domain/media/file_operation'
import type { FileRequestSource } from '@/domain/media/file_request_source'

type TokenSource = (operation: FileOperationMetadata) => Promise<Result<string>>

/** Some files open only with a token, which the service of their feature gives for a short time. */
export class FileAccessTokenResolver {
  private readonly sources = new Map<FileRequestSource, TokenSource>()

  /** Each feature says here who gives the tokens for its files. */
  register(requestSource: FileRequestSource, source: TokenSource): void {
    this.sources.set(requestSource, source)
  }

  /** Null for a file that needs none. Tokens are not kept: they end soon. */
  async resolve(operation: FileOperationMetadata): Promise<Result<string | null>> {
    const source = operation.requiresAccessToken && this.sources.get(operation.requestSource)
    return source ? source(operation) : { ok: true, value: null }
  }
}
