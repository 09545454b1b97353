import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import UndoRounded from '@mui/icons-material/UndoRounded'
import { Box, CircularProgress, IconButton, type SvgIcon, Tooltip } from '@mui/material'
import type { RequestAnswer } from '@/application/sports_profile/settle_request_use_cases'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import type { WorkspaceRelationshipRequest } from '@/domain/sports_profile/relationship_request'
import { roleIn } from '@/domain/sports_profile/workspace_relationship'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { PersonCard } from '../person_card'
import { confirmAction } from '../relationship/confirm_action'
import type { RelationshipRequestsCubit } from './relationship_requests_cubit'

interface RequestCardProps {
  request: WorkspaceRelationshipRequest
  /** The index of the card in the list. */
  place: number
  /** The name of the sport in which the two would work together. */
  sport: string
  cubit: RelationshipRequestsCubit
  onOpen: () => void
}

/** A request to work together as coach and athlete, with buttons to answer or cancel it. */
export function RequestCard({ request, place, sport, cubit, onOpen }: RequestCardProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const aimed = useAimedAt(place)
  const answeringId = useCubitState(cubit, (state) => state.answeringId)
  const confirm = async (label: TextKey, answer: RequestAnswer) => {
    if (await confirmAction(navigator, label)) await cubit.answer(request, answer)
  }
  const button = (label: TextKey, Icon: typeof SvgIcon, onTap: () => void) => (
    <Tooltip title={translate.get(label)}>
      <span>
        <IconButton aria-label={translate.get(label)} disabled={answeringId !== null} onClick={onTap}>
          <Icon />
        </IconButton>
      </span>
    </Tooltip>
  )
  return (
    <PersonCard
      userId={request.counterpartUserId}
      otherwise={request.counterpartName || translate.get('label.unknown')}
      subtitle={
        <>
          {translate.get(`label.request_as_${roleIn(request.type)}`, { sport })}
          {request.message && (
            <WrittenText component="div" variant="inherit" sx={atMostLines(2)}>
              {request.message}
            </WrittenText>
          )}
        </>
      }
      onTap={onOpen}
      trailing={
        <Box ref={aimed} sx={{ display: 'flex', flexShrink: 0, paddingInlineEnd: '8px' }}>
          {answeringId === request.id ? (
            <CircularProgress size={24} sx={{ margin: '12px' }} />
          ) : request.direction === 'outgoing' ? (
            button('label.cancel_request', UndoRounded, () => confirm('label.cancel_request', 'cancelled'))
          ) : (
            <>
              {button('label.reject', CloseRounded, () => confirm('label.reject', 'rejected'))}
              {button('label.accept', CheckRounded, () => cubit.answer(request, 'accepted'))}
            </>
          )}
        </Box>
      }
    />
  )
}
