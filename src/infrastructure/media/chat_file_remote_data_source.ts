import type { AppHttpClient } from '@/core/network/app_http_client'
import type { MessageFileReference } from '@/domain/chat/chats/chat_repository'
import type { FileRequestSource } from '@/domain/media/file_request_source'
import { chatService } from '@/infrastructure/http/service_addresses'
import { readFileAccessToken } from './file_dto'

/** Requests access to the files of messages. The chat service decides who may open them. */
export class ChatFileRemoteDataSource {
  constructor(private readonly http: AppHttpClient) {}

  async getFileAccessToken(request: MessageFileReference, source: FileRequestSource): Promise<string> {
    const response = await this.http.post(chatService`files/access-token`, {
      ifUnanswered: 'nothingChanged',
      body: { source_type: source, request },
    })
    return response.read(readFileAccessToken)
  }
}
