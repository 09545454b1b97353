import { Box } from '@mui/material'
import { EventGateService } from '@/application/socket/event_gate'
import { SocketAuthCoordinator } from '@/application/socket/socket_auth_coordinator'
import { useTranslate } from '@/core/texts/translate'
import { useService } from '@/platform/service_locator/use_service'
import { useAccountId } from '@/presentation/shared/account/use_account_id'
import { GateStateIndicator } from '@/presentation/shared/feedback/gate_state_indicator'
import { guideStep } from '@/presentation/shared/guide/guide_marks'

/** Shows the state of the account's connection, in the bar of a page. */
export function ConnectionIndicator() {
  const translate = useTranslate()
  const gate = useService(EventGateService)
  const coordinator = useService(SocketAuthCoordinator)
  const accountId = useAccountId()
  if (!accountId) return null
  return (
    <Box
      {...guideStep('chats.connection')}
      sx={{ display: 'flex', maxWidth: 180, minWidth: 0, marginInline: '12px' }}
    >
      <GateStateIndicator
        userId={accountId}
        gate={gate}
        onRetry={(userId) => coordinator.forceReconnect(userId)}
        openLabel={translate.get('brand.name')}
        textColor="inherit"
        iconColor="inherit"
      />
    </Box>
  )
}
