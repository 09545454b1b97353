/*
 * Turns the stored preview of a chat into readable text. The string is decoded to a message of the
 * present account, and a text message then goes through the list decryption as a list of one. A
 * preview that cannot be decoded is a failure, whereas a message that cannot be opened is a
 * success with an empty string.
 */
import { AccountContext } from '@/core/context/account_context'
import { ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { FormatException } from '@/core/exceptions/format_exception'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import { decodeMessagePreview } from '@/domain/services/chat/message_preview'
import type { DecryptMessageListUseCase } from '../message_encryption/decrypt_message_list_use_case'

interface Params {
  readonly peerId: string
  /** `lastMessage` of a chat, unless it is one of `chatPreviewMarkers`. */
  readonly preview: string
}

/** The words that a chat shows as its preview; none for a file, and for what cannot be opened. */
export class GetDecryptedLastMessagePreviewUseCase extends AccountUseCase<string, Params> {
  constructor(private readonly decrypt: Pick<DecryptMessageListUseCase, 'call'>) {
    super()
  }

  protected async execute({ peerId, preview }: Params): Promise<Result<string>> {
    let message: PrivateMessage | null
    try {
      message = decodeMessagePreview({ accountId: AccountContext.currentId, peerId }, preview)
    } catch (error) {
      // Only a malformed preview becomes a failure; other errors go on, so that they are not
      // mistaken for bad data.
      if (!(error instanceof FormatException)) throw error
      return failed(new ValidationFailure(undefined, error.message))
    }
    // Null ends here too, since its type reads as undefined.
    if (message?.type !== 'text') return success('')
    const [opened] = await this.decrypt.call([message])
    return success(opened?.status === 'success' ? opened.message.payload.content.trim() : '')
  }
}
