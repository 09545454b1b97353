import CloseRounded from '@mui/icons-material/CloseRounded'
import EditRounded from '@mui/icons-material/EditRounded'
import ReplyRounded from '@mui/icons-material/ReplyRounded'
import { Box, IconButton, type SvgIcon, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { firstLine, isMixed } from '@/core/theme/first_line'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useMode } from '@/platform/navigation/use_mode'
import { useCubitState } from '@/platform/state_holders/hooks'
import { UnsavedChangesDialog } from '@/presentation/shared/dialogs/unsaved_changes_dialog'
import { DirectedText } from '@/presentation/shared/layout/directed_text'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { describeMessage } from '@/presentation/shared/messages/describe_message'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { PrivateMessageCubit } from '../private_message_cubit'

interface ComposerPreviewProps {
  chat: Pick<PrivateMessageCubit, 'state' | 'stream' | 'cancelEdit' | 'cancelReply'>
  /** The text in the field. */
  text: string
  /** Called when the user chooses to save the edit instead of discarding it. */
  onSaved: () => void
}

/**
 * Shows above the field which message is being edited or answered. "Back" ends that before it leaves the chat, and asks
 * first if the edited text would be lost.
 */
export function ComposerPreview({ chat, text, onSaved }: ComposerPreviewProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const editing = useCubitState(chat, (state) => state.editing)
  const reply = useCubitState(chat, (state) => state.replyingToMessage)
  const cancelEdit = () => chat.cancelEdit()
  const askToDiscard = async () => {
    const continueEditing = text.trim() === ''
    const action = await UnsavedChangesDialog.show(navigator, { continueEditing }, mode.current)
    if (action === 'save') onSaved()
    if (action === 'discard') cancelEdit()
  }
  const isHalfWritten = editing !== null && text !== editing.message.payload.content
  const cancelReply = () => chat.cancelReply()
  const mode = useMode(editing !== null, cancelEdit, isHalfWritten ? askToDiscard : null)
  useMode(reply !== null && !editing, cancelReply)
  if (editing) {
    return (
      <PreviewBar
        icon={EditRounded}
        title={translate.get('chat.edit_message')}
        text={editing.message.payload.content}
        onClosed={isHalfWritten ? askToDiscard : cancelEdit}
        isBusy={editing.isSaving}
      />
    )
  }
  return reply && <ReplyPreview message={reply} onClosed={cancelReply} />
}

function ReplyPreview({ message, onClosed }: { message: PrivateMessageViewModel; onClosed: () => void }) {
  const translate = useTranslate()
  const { profile, isLoading } = useProfile(message.senderId)
  const name = profile?.name.trim() || translate.get(message.isMine ? 'label.you' : 'label.other_user')
  const text =
    message.decryptionStatus === 'success'
      ? describeMessage(message.type, message.payload.content, translate)
      : translate.get('error.e2ee_decryption_failed')
  return <PreviewBar icon={ReplyRounded} title={isLoading ? '…' : name} text={text} onClosed={onClosed} />
}

interface PreviewBarProps {
  icon: typeof SvgIcon
  title: string
  text: string
  onClosed: () => void
  isBusy?: boolean
}

function PreviewBar({ icon: Icon, title, text, onClosed, isBusy = false }: PreviewBarProps) {
  const translate = useTranslate()
  return (
    <Box
      // The field keeps the focus.
      onMouseDown={(event) => event.preventDefault()}
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '12px',
        padding: '6px 4px 6px 16px',
        borderRadius: '12px 12px 0 0',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <Icon color="primary" />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <WrittenText
          variant="labelMedium"
          sx={({ roles }) => ({ ...lineStyle, color: roles.primary, fontWeight: 700 })}
        >
          {title}
        </WrittenText>
        <Typography variant="bodySmall" dir="auto" data-mixed={isMixed(text)} sx={lineStyle}>
          <DirectedText isOneLine>{text}</DirectedText>
        </Typography>
      </Box>
      <IconButton aria-label={translate.get('label.cancel')} disabled={isBusy} onClick={onClosed}>
        <CloseRounded sx={{ fontSize: 20 }} />
      </IconButton>
    </Box>
  )
}

const lineStyle = { ...firstLine, textAlign: 'left' } as const
