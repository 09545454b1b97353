/*
 * Registers a chat as the visible conversation while its page is uncovered and the application is
 * visible. Lifecycle events and the navigator's cover state are combined into one flag, and an
 * effect follows that flag and the two user ids.
 */
import { type ReactNode, useEffect, useMemo } from 'react'
import { merge } from 'rxjs'
import { VisibleConversation } from '@/application/services/notifications/visible_conversation'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { useIsCovered } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'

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
  const lifecycle = useService(AppLifecycle)
  // Memoized so that `useLatest` gets the same stream on each render, not a newly merged one.
  const changes = useMemo(() => merge(lifecycle.resumed$, lifecycle.hidden$), [lifecycle])
  const isVisible = useLatest(changes, () => lifecycle.isVisible)
  const isInFront = !useIsCovered() && isVisible
  // React gets what `show` returns as the cleanup, and runs it when the page is covered or hidden,
  // the ids change, or the scope unmounts.
  useEffect(
    () => (isInFront ? conversations.show(accountUserId, peerUserId) : undefined),
    [conversations, isInFront, accountUserId, peerUserId],
  )
  return children
}
