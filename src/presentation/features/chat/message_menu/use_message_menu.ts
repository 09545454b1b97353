import CancelOutlined from '@mui/icons-material/CancelOutlined'
import ContentCopyRounded from '@mui/icons-material/ContentCopyRounded'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import EditOutlined from '@mui/icons-material/EditOutlined'
import FlagOutlined from '@mui/icons-material/FlagOutlined'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import ReplyRounded from '@mui/icons-material/ReplyRounded'
import type { SvgIcon } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { PanelPlace } from '@/platform/navigation/navigator'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { HelpRouteBuilder } from '@/presentation/features/help/routing/help_route_builder'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { confirmMessageDeletion } from '../chats/widgets/chat_delete_confirmation'
import type { MessageListChat } from '../message_list/message_list_chat'
import { actionsFor, type MenuAction } from './menu_actions'
import { reportedMessage } from './reported_message'

const looks: Record<MenuAction, { icon: typeof SvgIcon; label: TextKey }> = {
  reply: { icon: ReplyRounded, label: 'menu.reply' },
  cancelSending: { icon: CancelOutlined, label: 'menu.cancel_send' },
  retry: { icon: RefreshRounded, label: 'menu.retry' },
  edit: { icon: EditOutlined, label: 'chat.edit_message' },
  delete: { icon: DeleteOutlineRounded, label: 'label.delete' },
  report: { icon: FlagOutlined, label: 'help.reportMessage' },
  copy: { icon: ContentCopyRounded, label: 'menu.copy' },
}

/** Returns a function that opens a message's menu, and does what is chosen. It resolves when the menu is closed. */
export function useMessageMenu(
  chat: MessageListChat,
  canWrite: boolean,
): (localId: number, anchor: PanelPlace) => Promise<void> {
  const translate = useTranslate()
  const navigator = useNavigator()
  const reports = useService(HelpRouteBuilder)
  const find = (localId: number) => chat.state.messages.find((message) => message.localId === localId)

  const perform = async (action: MenuAction, localId: number) => {
    // The message may have gone or changed while the menu was open.
    const message = find(localId)
    if (!message || !actionsFor(message, canWrite).includes(action)) return
    if (action === 'reply') return chat.reply(message)
    if (action === 'report') return reports.openReport(message.userAccountId, reportedMessage(chat, message))
    if (action !== 'delete') return chat.perform(action, message)
    const forEveryone = await confirmMessageDeletion(navigator, message.messageId !== null)
    if (forEveryone !== undefined) chat.perform(action, message, forEveryone)
  }

  return async (localId, anchor) => {
    const message = find(localId)
    const actions = message ? actionsFor(message, canWrite) : []
    if (actions.length === 0) return
    const action = await showPopupMenu(navigator, {
      anchor,
      label: translate.get('chat.message_actions'),
      items: actions.map((value) => ({
        value,
        icon: looks[value].icon,
        label: translate.get(looks[value].label),
        isDestructive: value === 'delete',
        isFinal: value === 'cancelSending',
      })),
    })
    if (action) void perform(action, localId)
  }
}
