import { NotificationConversationScope } from '@/presentation/features/notifications/notification_conversation_scope'
import { useProfile } from '@/presentation/features/profile/observation/use_profile'
import { PresenceView } from '@/presentation/shared/presence/presence_view'
import { AppScaffold } from '@/presentation/shared/widgets/app_scaffold'

interface PrivateMessagePageProps {
  accountId: string
  peerId: string
}

/** One conversation. */
export function PrivateMessagePage({ accountId, peerId }: PrivateMessagePageProps) {
  const { profile } = useProfile(peerId)
  return (
    <NotificationConversationScope accountUserId={accountId} peerUserId={peerId}>
      <AppScaffold fixed title={profile?.name ?? ''}>
        <PresenceView userId={peerId} />
      </AppScaffold>
    </NotificationConversationScope>
  )
}
