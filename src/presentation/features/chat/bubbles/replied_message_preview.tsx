import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { isMixed } from '@/core/theme/first_line'
import type { DecryptionStatus } from '@/domain/keys/envelope_opener'
import { DirectedText } from '@/presentation/shared/layout/directed_text'
import { describeMessage } from '@/presentation/shared/messages/describe_message'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import type { ReplyMessageViewModel } from '../models/private_message_view_model'

/** Shown instead of a text that is not decrypted, by the reason. */
export const decryptionErrors: Record<Exclude<DecryptionStatus, 'success'>, TextKey> = {
  keyMismatch: 'error.e2ee_key_mismatch',
  corrupted: 'error.e2ee_corrupted_message',
  failed: 'error.e2ee_decryption_failed',
  pending: 'chat.opening_message',
}

/** The quote at the top of a reply. A tap leads to the quoted message. */
export function RepliedMessagePreview({ reply, onTap }: { reply: ReplyMessageViewModel; onTap: () => void }) {
  const translate = useTranslate()
  const { decryptionStatus: status, type, payload, senderId, isMine } = reply
  const words =
    status === 'success'
      ? describeMessage(type, payload.content, translate)
      : translate.get(decryptionErrors[status])
  return (
    <button type="button" className="quote" tabIndex={-1} onClick={onTap}>
      <span className="author" dir="auto">
        {senderId === null ? translate.get('chat.quote') : <Author senderId={senderId} isMine={isMine} />}
      </span>
      <span className="words" dir="auto" data-mixed={isMixed(words)}>
        <DirectedText isOneLine>{words}</DirectedText>
      </span>
    </button>
  )
}

function Author({ senderId, isMine }: { senderId: string; isMine: boolean }) {
  const translate = useTranslate()
  const { profile, isLoading } = useProfile(senderId)
  if (isLoading) return '…'
  return profile?.name?.trim() || translate.get(isMine ? 'label.you' : 'label.other_user')
}
