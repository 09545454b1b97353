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

/** A dialog that only informs the user. Its only button closes it. */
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

interface RequestNoticeProps {
  chat: Pick<PrivateMessageCubit, 'state' | 'stream'>
  /** The local id of the peer's latest message when the dialog opened; undefined if there was none. */
  lastAnswer: number | undefined
  title: TextKey
}

/** Says that the peer has to answer before the user can write more. Closes once the peer has answered. */
function RequestNotice({ chat, lastAnswer, title }: RequestNoticeProps) {
  useCloseWhen(useCubitState(chat, findLastAnswer) !== lastAnswer)
  return <NoticeDialog title={title} message="chat.error.conversation_permission_denied" />
}

const findLastAnswer = ({ messages }: PrivateMessageState) => messages.find(({ isMine }) => !isMine)?.localId

/** Opens the notice, unless the peer has already answered and no message was refused. */
export async function showRequestNotice(
  navigator: AppNavigator,
  chat: RequestNoticeProps['chat'],
  { isRefused }: { isRefused: boolean },
): Promise<void> {
  const lastAnswer = findLastAnswer(chat.state)
  if (lastAnswer !== undefined && !isRefused) return
  const title = isRefused ? 'chat.error.message_not_sent' : 'chat.request_sent'
  const build = () => <RequestNotice {...{ chat, lastAnswer, title }} />
  await navigator.push(build, { kind: 'dialog', dismissible: false })
}

export function showNotice(navigator: AppNavigator, notice: NoticeDialogProps): Promise<void> {
  return navigator.push(() => <NoticeDialog {...notice} />, { kind: 'dialog', dismissible: false })
}
