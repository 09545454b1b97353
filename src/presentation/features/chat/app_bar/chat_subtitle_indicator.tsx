import { Box } from '@mui/material'
import { EventGateService, type GateStateType } from '@/application/socket/event_gate'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useGateState } from '@/presentation/shared/feedback/gate_state_indicator'
import { CrossFade } from '@/presentation/shared/layout/cross_fade'
import { MessageActionStatus } from '@/presentation/shared/presence/message_action_status'
import { PresenceView } from '@/presentation/shared/presence/presence_view'
import type { PrivateMessageCubit } from '../private_message_cubit'

const connectionTexts: Partial<Record<GateStateType, TextKey>> = {
  connecting: 'gate.connecting',
  syncing: 'gate.syncing',
}

/**
 * One line about the peer, for example that they are typing or online. Without a connection, it shows the state of the
 * connection.
 */
export function ChatSubtitleIndicator({
  chat,
}: {
  chat: Pick<PrivateMessageCubit, 'conversation' | 'state' | 'stream'>
}) {
  const { accountId, peerId }: Conversation = chat.conversation
  const gate = useGateState(useService(EventGateService), accountId)
  const action = useCubitState(chat, (state) => state.messageAction)
  const translate = useTranslate()
  if (gate === 'open') {
    return action ? (
      <MessageActionStatus key={action} action={action} />
    ) : (
      <PresenceView userId={peerId} inAppBar />
    )
  }
  const text = translate.get(connectionTexts[gate] ?? 'gate.wait_for_network')
  return (
    <CrossFade id={text} milliseconds={120}>
      <Box component="span" role="status" sx={{ typography: 'bodySmall', color: 'inherit', fontWeight: 500 }}>
        {text}
      </Box>
    </CrossFade>
  )
}
