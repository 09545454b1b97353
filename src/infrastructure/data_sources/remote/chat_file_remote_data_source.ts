/*
 * Asks the chat service for an access token to a message's file and reads the token from the
 * answer.
 */
import type { AppHttpClient } from '@/core/network/app_http_client'
import type { FileRequestSource } from '@/domain/constants/file_request_source'
import type { MessageFile } from '@/domain/repositories/chat_repository'
import { chatService } from '@/infrastructure/configs/service_addresses'
import { readFileAccessToken } from '@/infrastructure/dtos/file_dto'

/** The chat service says who may open the file of a message. */
export class ChatFileRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getFileAccessToken(request: MessageFile, source: FileRequestSource): Promise<string> {
    // The source goes beside the request and not into it, under the service's own field name
    // `source_type`.
    const response = await this.http.post(chatService`files/access-token`, {
      body: { source_type: source, request },
    })
    return response.read(readFileAccessToken)
  }
}
