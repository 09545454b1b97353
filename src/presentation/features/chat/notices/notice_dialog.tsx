import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useCloseWhen } from '@/presentation/shared/dialogs/use_close_when'
import type { PrivateMessageCubit } from '../private_message_cubit'
import type { PrivateMessageState } from '../private_message_state'

interface NoticeDialogProps {
  title: TextKey
  message: TextKey
}

/** Something that its reader has to take note of, and can do nothing about here. */
function NoticeDialog({ title, message }: NoticeDialogProps) {
  const translate = useTranslate()
  const close = useClose()
  return (
    <>
      <DialogTitle>{translate.get(title)}</DialogTitle>
      <DialogContent>
        <Typography variant="bodyMedium">{translate.get(message)}</Typography>
      </DialogContent>
      <DialogActions>
        <Button variant="filled" onClick={() => close()}>
          {translate.get('label.ok')}
        </Button>
      </DialogActions>
    </>
  )
}

/** The peer has to answer before more can be written. It goes when that has happened. */
function RequestNotice({ chat }: { chat: AnsweredChat }) {
  useCloseWhen(useCubitState(chat, isAnswered))
  return <NoticeDialog title="chat.request_sent" message="chat.error.conversation_permission_denied" />
}

type AnsweredChat = Pick<PrivateMessageCubit, 'state' | 'stream'>

const isAnswered = ({ messages }: PrivateMessageState) => messages.some(({ isMine }) => !isMine)

export async function showRequestNotice(navigator: AppNavigator, chat: AnsweredChat): Promise<void> {
  if (isAnswered(chat.state)) return
  await navigator.push(() => <RequestNotice chat={chat} />, { kind: 'dialog', dismissible: false })
}

export function showNotice(navigator: AppNavigator, notice: NoticeDialogProps): Promise<void> {
  return navigator.push(() => <NoticeDialog {...notice} />, { kind: 'dialog', dismissible: false })
}
