import { type ReactNode, useEffect } from 'react'
import { VisibleConversation } from '@/application/notifications/visible_conversation'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'

interface NotificationConversationScopeProps {
  accountUserId: string
  peerUserId: string
  children: ReactNode
}

/** Stands around a chat's page and tells that its conversation is in front, as long as it is. */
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
