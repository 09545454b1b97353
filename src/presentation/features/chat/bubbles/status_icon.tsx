import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { MessageStatus } from '@/domain/chat/messages/message_status'
import { AnimatedTimerIcon } from '@/presentation/shared/feedback/animated_timer_icon'

const tick = 'M1 7.2 4 10.2 10 3.8'

/** Plain SVG paths, because scrolling creates these icons by the dozen, and icon components would cost too much. */
const looks: Record<Exclude<MessageStatus, 'sending' | 'sentToServer'>, { path: string; text: TextKey }> = {
  sentSuccess: { path: tick, text: 'chat.status.sent' },
  seen: { path: `${tick}M7.4 9.6 8 10.2 14 3.8`, text: 'chat.status.seen' },
  failed: {
    path: 'M8 4v3.6M8 10v.1M13.5 7a5.5 5.5 0 1 1-11 0 5.5 5.5 0 0 1 11 0Z',
    text: 'chat.status.failed',
  },
}

/** Shows the delivery status of a message that the user has sent. */
export function StatusIcon({ status }: { status: MessageStatus }) {
  const translate = useTranslate()
  if (status === 'sending' || status === 'sentToServer') {
    return <AnimatedTimerIcon label={translate.get('chat.status.sending')} />
  }
  const { path, text } = looks[status]
  return (
    <svg
      className="status"
      data-status={status}
      viewBox="0 0 15 14"
      width={15}
      height={14}
      fill="none"
      stroke="currentColor"
      strokeWidth={1.4}
      strokeLinecap="round"
      strokeLinejoin="round"
      role="img"
      aria-label={translate.get(text)}
    >
      <path d={path} />
    </svg>
  )
}
