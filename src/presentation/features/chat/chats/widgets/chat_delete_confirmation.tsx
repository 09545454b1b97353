import CleaningServicesRounded from '@mui/icons-material/CleaningServicesRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import {
  Button,
  Checkbox,
  DialogActions,
  DialogContent,
  DialogTitle,
  FormControlLabel,
  type SvgIcon,
  Typography,
} from '@mui/material'
import { useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'

interface ChatDeleteConfirmationProps {
  title: TextKey
  message: TextKey
  confirmLabel?: TextKey
  confirmIcon?: typeof SvgIcon
  /** False for a message that is only on this device, so that there is nothing to delete for the peer. */
  isShared?: boolean
}

/** Asks the user to confirm a deletion, and whether it is for the peers too. */
function ChatDeleteConfirmation({
  title,
  message,
  confirmLabel = 'label.delete',
  confirmIcon: ConfirmIcon,
  isShared = true,
}: ChatDeleteConfirmationProps) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  const [deleteForEveryone, setDeleteForEveryone] = useState(false)
  return (
    <>
      <DialogTitle>{translate.get(title)}</DialogTitle>
      <DialogContent>
        <Typography variant="bodyMedium">{translate.get(message)}</Typography>
        {isShared && (
          <FormControlLabel
            control={
              <Checkbox
                checked={deleteForEveryone}
                onChange={(_, checked) => setDeleteForEveryone(checked)}
              />
            }
            label={translate.get('chat.delete_for_everyone')}
            sx={{ marginTop: '8px' }}
          />
        )}
      </DialogContent>
      <DialogActions>
        <Button startIcon={ConfirmIcon && <CloseRounded />} onClick={() => close()}>
          {translate.get('label.cancel')}
        </Button>
        <Button
          variant="filled"
          color="error"
          startIcon={ConfirmIcon && <ConfirmIcon />}
          onClick={() => close(deleteForEveryone)}
        >
          {translate.get(confirmLabel)}
        </Button>
      </DialogActions>
    </>
  )
}

/** Asks whether to delete chats. Returns whether to delete them for the peers too; undefined if the user cancels. */
export function confirmChatDeletion(navigator: AppNavigator): Promise<boolean | undefined> {
  return ask(navigator, { title: 'label.delete_chat', message: 'label.delete_chats_confirm' })
}

/** Asks the same as `confirmChatDeletion`, for clearing conversations that stay on the list. */
export function confirmClearingHistory(navigator: AppNavigator): Promise<boolean | undefined> {
  return ask(navigator, {
    title: 'chat.clear_history',
    message: 'chat.clear_history_confirm',
    confirmLabel: 'chat.clear_history',
    confirmIcon: CleaningServicesRounded,
  })
}

/** Asks the same as `confirmChatDeletion`, for a single message. */
export function confirmMessageDeletion(
  navigator: AppNavigator,
  isShared: boolean,
): Promise<boolean | undefined> {
  return ask(navigator, {
    title: 'menu.delete_confirm_title',
    message: 'menu.delete_confirm_message',
    confirmLabel: 'label.yes',
    isShared,
  })
}

const ask = (navigator: AppNavigator, question: ChatDeleteConfirmationProps) =>
  navigator.push<boolean>(() => <ChatDeleteConfirmation {...question} />, { kind: 'dialog' })
