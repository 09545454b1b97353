import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { ButtonBase, CircularProgress, Tooltip } from '@mui/material'
import { styled } from '@mui/material/styles'
import { memo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { firstLine, isMixed } from '@/core/theme/first_line'
import { lightDark } from '@/core/theme/light_dark'
import { chatPreviewMarkers } from '@/domain/chat/chats/chat'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { DirectedText } from '@/presentation/shared/layout/directed_text'
import { MessageActionStatus } from '@/presentation/shared/presence/message_action_status'
import { usePeerAction } from '@/presentation/shared/presence/use_peer_action'
import { useUserState } from '@/presentation/shared/presence/use_user_state'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import { VisibleProfileView } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { StatusIcon } from '../../bubbles/status_icon'
import { describeUnread } from '../../describe_unread'
import { describeLastMessage, describeLastTime } from '../describe_chat'
import type { ChatViewModel } from '../models/chat_view_model'
import { ChatPicture } from './chat_picture'

interface ChatListItemProps {
  chat: ChatViewModel
  /** The conversation is being cleared or deleted. */
  isBusy: boolean
  /**
   * Messages may have come after the user had cleared the chat. The row asks about them; the user has to answer in the
   * chat.
   */
  isUndecided: boolean
  /** Absent while nothing is being selected. */
  isSelected: boolean | undefined
  /** The Tab key stops here, and at no other row. */
  isTabStop: boolean
  /** The time at which today began. The row describes the time of the last message relative to it. */
  today: number
  onTap: (peerId: string) => void
}

/** A conversation on the list. Renders again only when something in it changes. */
export const ChatListItem = memo(function ChatListItem({
  chat,
  isBusy,
  isUndecided,
  isSelected,
  isTabStop,
  today,
  onTap,
}: ChatListItemProps) {
  const { peerId, unreadMessageCount } = chat
  const translate = useTranslate()
  const unread = unreadMessageCount > 0 ? describeUnread(unreadMessageCount, translate) : null
  const { profile } = useProfile(peerId)
  const state = useUserState(peerId)
  const action = usePeerAction(peerId)
  const last = action ? '' : describeLastMessage(chat, translate)
  const line = isUndecided ? translate.get('chat.clear_new_too') : last
  const hasTime = chat.lastMessageTime > 0 && chat.lastMessage !== chatPreviewMarkers.historyCleared
  return (
    <VisibleProfileView userId={peerId}>
      <Row
        {...guideStep('chats.row')}
        data-peer={peerId}
        tabIndex={isTabStop ? 0 : -1}
        aria-pressed={isSelected}
        aria-busy={isBusy}
        onClick={() => !isBusy && onTap(peerId)}
        data-unread={unread !== null}
      >
        <ChatPicture peerId={peerId} state={state} isSelected={isSelected} />
        <span className="name" dir="auto">
          {state?.isDeleted ? translate.get('label.account_deleted') : profile?.name?.trim() || '—'}
        </span>
        <span className="time">
          {isBusy ? (
            <CircularProgress color="secondary" size={16} thickness={5} />
          ) : (
            hasTime && (
              <>
                {isOwn(chat) && <StatusIcon status={chat.lastMessageStatus} />}
                {describeLastTime(chat.lastMessageTime, today, translate)}
              </>
            )
          )}
        </span>
        {action ? (
          <span className="action">
            <MessageActionStatus action={action} />
          </span>
        ) : (
          <span className="last" dir="auto" data-mixed={isMixed(line)} data-undecided={isUndecided}>
            <DirectedText isOneLine>{line}</DirectedText>
          </span>
        )}
        <span className="marks">
          {chat.historyRecoveryNeeded && (
            <Tooltip title={translate.get('chat.history_sync_needed')}>
              <HistoryRounded className="history" />
            </Tooltip>
          )}
          {unread && isSelected === undefined && (
            <span className="count" role="img" aria-label={unread.words}>
              {unread.figures}
            </span>
          )}
        </span>
      </Row>
    </VisibleProfileView>
  )
})

/**
 * Whether the last message is known to be the user's own, and so has a delivery status. The preview of a timed message
 * does not tell its sender, but only own ones can be `sending` or `failed`.
 */
const isOwn = ({ preview, lastMessage, lastMessageStatus: status }: ChatViewModel): boolean =>
  lastMessage === chatPreviewMarkers.timed
    ? status === 'sending' || status === 'failed'
    : (preview?.isMine ?? false)

/** One styled element for all parts of a row, because scrolling creates and removes many rows. */
const Row = styled(ButtonBase)(({ theme: { extraColors, roles, typography } }) => ({
  display: 'grid',
  gridTemplateColumns: '48px minmax(0, 1fr) auto',
  columnGap: '12px',
  rowGap: '2px',
  alignItems: 'center',
  width: '100%',
  minHeight: 72,
  padding: '10px 16px',
  textAlign: 'left',
  userSelect: 'none',
  '&[aria-pressed="true"]': { backgroundColor: withAlpha(roles.secondaryContainer, 0.6) },
  '& .picture': { gridRow: '1 / 3' },
  '& .name, & .last': firstLine,
  '& .name': { ...typography.titleSmall, fontWeight: 700, color: roles.onSurface },
  '& .time': {
    ...typography.labelSmall,
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'end',
    gap: '4px',
    minHeight: 16,
    fontWeight: 700,
    color: roles.onSurfaceVariant,
  },
  '& .status[data-status="seen"]': { stroke: extraColors.lightBlue },
  '& .status[data-status="failed"]': { stroke: roles.error },
  '& .last': { ...typography.bodyMedium, minHeight: '1lh', color: withAlpha(roles.onSurfaceVariant, 0.8) },
  '& .action': { display: 'flex', minWidth: 0, color: roles.secondary },
  '& .action > *': { ...typography.bodyMedium, fontWeight: 600, color: 'inherit' },
  '&[data-unread="true"] .time': { color: roles.secondary },
  '&[data-unread="true"] .last': { fontWeight: 600, color: roles.onSurface },
  // Highlighted, because this line is not a message but a question to the user.
  '& .last[data-undecided="true"]': { fontWeight: 600, color: roles.primary },
  '& .marks': { display: 'flex', alignItems: 'center', justifyContent: 'end', gap: '6px', minHeight: 20 },
  '& .history': { fontSize: 16, color: lightDark('#1565c0', '#40c4ff') },
  '& .count': {
    ...typography.labelSmall,
    minWidth: 20,
    padding: '2px 6px',
    borderRadius: '10px',
    textAlign: 'center',
    fontWeight: 700,
    backgroundColor: roles.secondary,
    color: roles.onSecondary,
  },
}))
