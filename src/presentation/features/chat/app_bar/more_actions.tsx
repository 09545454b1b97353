import CleaningServicesRounded from '@mui/icons-material/CleaningServicesRounded'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import { IconButton } from '@mui/material'
import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { confirmClearingHistory } from '../chats/widgets/chat_delete_confirmation'
import type { PrivateMessageCubit } from '../private_message_cubit'

/** The menu for the whole conversation. Its only entry clears the history. */
export function MoreActions({ chat }: { chat: PrivateMessageCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const isClearing = useCubitState(chat, ({ clearingHistory }) => clearingHistory)
  const button = useRef<HTMLButtonElement>(null)
  const label = translate.get('label.menu')

  const open = async () => {
    if (!button.current) return
    const clear = {
      value: 'clear',
      icon: CleaningServicesRounded,
      label: translate.get('chat.clear_history'),
      isDestructive: true,
    }
    if (!(await showPopupMenu(navigator, { anchor: button.current, label, items: [clear] }))) return
    const forEveryone = await confirmClearingHistory(navigator)
    if (forEveryone !== undefined) chat.clearHistory(forEveryone)
  }
  return (
    <IconButton ref={button} disabled={isClearing} aria-label={label} aria-haspopup="menu" onClick={open}>
      <MoreVertRounded />
    </IconButton>
  )
}
