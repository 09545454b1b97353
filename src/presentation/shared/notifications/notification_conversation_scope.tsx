import { type ReactNode, useEffect } from 'react'
import { VisibleConversation } from '@/application/notifications/visible_conversation'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'

interface NotificationConversationScopeProps {
  accountUserId: string
  peerUserId: string
  children: ReactNode
}

/** To be put around a chat's page. While the user can see the page, no notifications of the chat appear. */
export function NotificationConversationScope({
  accountUserId,
  peerUserId,
  children,
}: NotificationConversationScopeProps) {
  const conversations = useService(VisibleConversation)
  const isInFront = useIsInFront()
  useEffect(
    () => (isInFront ? conversations.show(accountUserId, peerUserId) : undefined),
    [conversations, isInFront, accountUserId, peerUserId],
  )
  return children
}
