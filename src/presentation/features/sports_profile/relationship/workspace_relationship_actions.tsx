import CancelOutlined from '@mui/icons-material/CancelOutlined'
import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import HandshakeOutlined from '@mui/icons-material/HandshakeOutlined'
import HourglassTopRounded from '@mui/icons-material/HourglassTopRounded'
import LinkOffRounded from '@mui/icons-material/LinkOffRounded'
import { Box, Button, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import type { RequestAnswer } from '@/application/sports_profile/settle_request_use_cases'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type {
  WorkspaceRelationship,
  WorkspaceRelationshipDecision,
  WorkspaceRequestType,
} from '@/domain/sports_profile/workspace_relationship'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { confirmAction } from './confirm_action'

interface WorkspaceRelationshipActionsProps {
  decision: WorkspaceRelationshipDecision
  /** The latest request that was rejected or cancelled; null if there is none. */
  resolved: WorkspaceRelationship | null
  /** An action is running, so the buttons are disabled. */
  isBusy: boolean
  onSend: (type: WorkspaceRequestType) => void
  onAnswer: (type: WorkspaceRequestType, answer: RequestAnswer) => void
  onEnd: (type: WorkspaceRequestType) => void
}

/** Shows the relationship of the viewer and another user as coach and athlete, with buttons to change it. */
export function WorkspaceRelationshipActions({
  decision,
  resolved,
  isBusy,
  onSend,
  onAnswer,
  onEnd,
}: WorkspaceRelationshipActionsProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const words = (key: TextKey) => translate.get(key)
  if (decision.stage === 'none')
    return resolved && <Panel stage="none" caption={words(resolvedLabel(resolved))} />

  const { stage, type, relationship } = decision
  const whenConfirmed = (label: TextKey, run: () => void) => async () => {
    if (await confirmAction(navigator, label)) run()
  }
  switch (stage) {
    case 'request': {
      const isRepeated = relationship.status === 'rejected' || relationship.status === 'cancelled'
      return (
        <Panel stage={stage} caption={isRepeated ? words(resolvedLabel(relationship)) : undefined}>
          <Button
            variant={isBusy ? 'outlined' : 'filled'}
            startIcon={isBusy ? <HourglassTopRounded /> : <HandshakeOutlined />}
            disabled={isBusy}
            onClick={() => onSend(type)}
          >
            {words(
              isBusy
                ? 'label.request_pending'
                : type === 'coaching'
                  ? 'label.send_coaching_request'
                  : 'label.send_student_request',
            )}
          </Button>
        </Panel>
      )
    }
    case 'outgoingPending':
      return (
        <Panel stage={stage} caption={words('label.request_pending')}>
          <Button
            variant="outlined"
            startIcon={<CancelOutlined />}
            disabled={isBusy || !relationship.requestId}
            onClick={whenConfirmed('label.cancel_request', () => onAnswer(type, 'cancelled'))}
          >
            {words('label.cancel')}
          </Button>
        </Panel>
      )
    case 'incomingPending':
      return (
        <Panel stage={stage} caption={words('label.request_pending')}>
          <Button
            variant="outlined"
            startIcon={<CloseRounded />}
            disabled={isBusy || !relationship.requestId}
            onClick={whenConfirmed('label.reject', () => onAnswer(type, 'rejected'))}
          >
            {words('label.reject')}
          </Button>
          <Button
            variant="filled"
            startIcon={<CheckRounded />}
            disabled={isBusy || !relationship.requestId}
            onClick={() => onAnswer(type, 'accepted')}
          >
            {words('label.accept')}
          </Button>
        </Panel>
      )
    case 'active':
      return (
        <Panel stage={stage} caption={words('label.relationship_active')}>
          <Button
            variant="outlined"
            startIcon={<LinkOffRounded />}
            disabled={isBusy || !relationship.relationshipId}
            onClick={whenConfirmed('label.end_relationship', () => onEnd(type))}
          >
            {words('label.end_relationship')}
          </Button>
        </Panel>
      )
  }
}

const resolvedLabel = ({ status }: WorkspaceRelationship) =>
  status === 'rejected' ? 'label.request_rejected' : 'label.request_cancelled'

interface PanelProps {
  stage: WorkspaceRelationshipDecision['stage']
  caption?: string
  children?: ReactNode
}

function Panel({ stage, caption, children }: PanelProps) {
  const aimed = useAimedAt(stage)
  return (
    <Box sx={{ display: 'grid', gap: '8px', justifyItems: 'center' }}>
      {caption && <Typography variant="bodySmall">{caption}</Typography>}
      {children && (
        <Box ref={aimed} sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: '8px' }}>
          {children}
        </Box>
      )}
    </Box>
  )
}
