import ChatBubbleOutlineRounded from '@mui/icons-material/ChatBubbleOutlineRounded'
import WifiOffRounded from '@mui/icons-material/WifiOffRounded'
import { useTranslate } from '@/core/texts/translate'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import type { ChatListStatus } from '../chat_state'

interface ChatListPlaceholderProps {
  status: Exclude<ChatListStatus, 'loading'>
  onRetry: () => void
}

/** Says why there are no chats to see. */
export function ChatListPlaceholder({ status, onRetry }: ChatListPlaceholderProps) {
  const translate = useTranslate()
  switch (status) {
    case 'success':
      return (
        <AppFeedback
          icon={ChatBubbleOutlineRounded}
          title={translate.get('chat.empty.title')}
          message={translate.get('chat.empty.description')}
        />
      )
    case 'offline':
      return (
        <AppRetryFeedback
          icon={WifiOffRounded}
          title={translate.get('label.offline_title')}
          onRetry={onRetry}
        />
      )
    case 'failed':
      return <AppRetryFeedback onRetry={onRetry} />
  }
}
