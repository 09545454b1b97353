import type { ReactNode } from 'react'
import type { Conversation } from '@/domain/entities/chat/conversation'
import { PrivateMessagePage } from '@/presentation/features/private_message/pages/private_message_page'

export function buildPrivateMessagePage({ accountId, peerId }: Conversation): ReactNode {
  return <PrivateMessagePage accountId={accountId} peerId={peerId} />
}
