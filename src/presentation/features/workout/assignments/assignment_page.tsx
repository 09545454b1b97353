import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import EventBusyRounded from '@mui/icons-material/EventBusyRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import PaymentRounded from '@mui/icons-material/PaymentRounded'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import SettingsOutlined from '@mui/icons-material/SettingsOutlined'
import { Box, Button, IconButton, LinearProgress, Stack, Typography } from '@mui/material'
import { type ReactNode, useRef, useState } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import { isUnpaid, type WorkoutAssignmentDetails } from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutRun } from '@/domain/workout/runs/workout_run'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { Virtualizer } from '@/presentation/shared/lists/virtualizer'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { PersonRow } from '../shared/person_row'
import { WorkoutPageSkeleton } from '../shared/workout_skeletons'
import { SessionNotices, sessionsStyle, useSessionTiles } from './assigned_sessions'
import type { AssignmentCubit } from './assignment_cubit'
import { SessionHistory } from './session_history'

interface AssignmentPageProps {
  accountId: string
  /** The title of the page until the assignment has loaded. */
  name: string
  /** A session to highlight and show first. */
  sessionId?: string
  createCubit: () => AssignmentCubit
  createHistory: () => PagedCubit<WorkoutRun>
  onOpenRun: (run: WorkoutRun, assignment: WorkoutAssignmentDetails) => void
  onOpenCoach: (userId: string) => void
  /** Opens the orders for the program, where the athlete can pay. */
  onOpenOrders: () => void
  onManage: () => void
}

/** One assigned program, for its athlete. */
export function AssignmentPage({
  accountId,
  name,
  sessionId,
  createCubit,
  createHistory,
  onOpenRun,
  onOpenCoach,
  onOpenOrders,
  onManage,
}: AssignmentPageProps) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const { assignment, price, begun, isLoading, failure } = useCubitState(cubit)
  const [tab, setTab] = useState<'plan' | 'history'>('plan')
  useNotices(cubit)
  useLoadInFront(cubit.load)

  const awaitsPayment = assignment !== null && isUnpaid(assignment)
  const content = () => {
    if (!assignment) {
      if (isLoading || !failure) return <WorkoutPageSkeleton cards={4} />
      return (
        <Box sx={{ height: '100%', overflow: 'auto' }}>
          {begun.length > 0 && <Begun cubit={cubit} accountId={accountId} />}
          <AppRetryFeedback
            icon={CloudOffRounded}
            title={translate.get('workout.assignment.load_failed')}
            message={translate.explain(failure)}
            onRetry={cubit.load}
          />
        </Box>
      )
    }
    if (assignment.sessions.length + assignment.unreadableSessions.length + begun.length === 0) {
      return (
        <AppFeedback
          icon={awaitsPayment ? PaymentRounded : EventBusyRounded}
          title={translate.get(
            awaitsPayment ? 'workout.assignment.sessions_after_payment' : 'workout.assignment.no_sessions',
          )}
        />
      )
    }
    return (
      <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
        <Box sx={{ width: '100%', maxWidth: 632, marginInline: 'auto', padding: '12px 16px 0' }}>
          <AppSegmentedSwitch
            values={['plan', 'history'] as const}
            selected={tab}
            labelOf={(value) =>
              translate.get(value === 'plan' ? 'workout.guided.plan' : 'workout.assignment.session_history')
            }
            onChanged={setTab}
          />
        </Box>
        <Box sx={{ flex: 1, minHeight: 0 }}>
          {tab === 'plan' ? (
            <Plan
              cubit={cubit}
              accountId={accountId}
              assignment={assignment}
              first={sessionId}
              onOpenCoach={onOpenCoach}
            />
          ) : (
            <SessionHistory createList={createHistory} onOpen={(run) => onOpenRun(run, assignment)} />
          )}
        </Box>
      </Box>
    )
  }
  return (
    <ProfileRefreshScope>
      <AppScaffold
        title={assignment?.name ?? name}
        fixed
        actions={
          assignment && (
            <>
              {!assignment.isSelfAssigned && (
                <IconButton aria-label={translate.get('workout.order.title')} onClick={onOpenOrders}>
                  <ReceiptLongOutlined />
                </IconButton>
              )}
              {assignment.isSelfAssigned && assignment.canManage && (
                <IconButton aria-label={translate.get('workout.management.title')} onClick={onManage}>
                  <SettingsOutlined />
                </IconButton>
              )}
            </>
          )
        }
        bottom={
          awaitsPayment && (
            <Stack spacing="12px" sx={barStyle}>
              {price !== null && (
                <Typography variant="titleMedium" component="p" sx={{ textAlign: 'center' }}>
                  {translate.get('label.amount_toman', { amount: price })}
                </Typography>
              )}
              <Button variant="contained" fullWidth startIcon={<PaymentRounded />} onClick={onOpenOrders}>
                {translate.get('workout.order.payment_continue')}
              </Button>
            </Stack>
          )
        }
      >
        {content()}
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

const barStyle = {
  width: '100%',
  maxWidth: 632,
  marginInline: 'auto',
  padding: '16px',
  paddingBottom: 'max(16px, env(safe-area-inset-bottom))',
} as const

/** Sessions that were begun and can be finished, although the assignment could not be loaded. */
function Begun({ cubit, accountId }: Pick<PlanProps, 'cubit' | 'accountId'>) {
  const { sessions, build } = useSessionTiles(cubit, { accountId })
  return (
    <Stack spacing="12px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
      {sessions.map(build)}
    </Stack>
  )
}

interface PlanProps {
  cubit: AssignmentCubit
  accountId: string
  assignment: WorkoutAssignmentDetails
  first?: string
  onOpenCoach: (userId: string) => void
}

/** The list of sessions, virtualized because there can be hundreds. */
function Plan({ cubit, accountId, assignment, first, onOpenCoach }: PlanProps) {
  const translate = useTranslate()
  const { isLoading, failure, opening } = useCubitState(cubit)
  const { sessions, build } = useSessionTiles(cubit, { accountId, first })
  const scroller = useRef<HTMLDivElement>(null)
  const { coachId, coachAccountDeleted, isSelfAssigned } = assignment

  const head = (
    <Stack spacing="12px">
      {!isSelfAssigned && coachId && (
        <PersonRow userId={coachId} isDeleted={coachAccountDeleted} onOpen={() => onOpenCoach(coachId)} />
      )}
      <Typography variant="titleLarge" component="h2" sx={{ fontWeight: 700 }}>
        {translate.get('workout.guided.choose_session')}
      </Typography>
      <SessionNotices assignment={assignment} />
    </Stack>
  )
  const rows: { key: string; content: ReactNode }[] = [
    { key: 'head', content: head },
    ...sessions.map((session) => ({ key: session.id, content: build(session) })),
    // Below the sessions. Above them, the message would move them while the user is about to tap one.
    ...(failure ? [{ key: 'failure', content: <Failed onRetry={cubit.load} /> }] : []),
    { key: 'end', content: <Cancellation assignment={assignment} /> },
  ]
  return (
    <PullToRefresh onRefresh={cubit.load}>
      {isLoading && <LinearProgress sx={{ position: 'absolute', insetInline: 0, zIndex: 1 }} />}
      <Box ref={scroller} sx={{ height: '100%', overflow: 'auto', overflowAnchor: 'none' }}>
        <Box
          aria-busy={opening !== null}
          sx={{ ...sessionsStyle, maxWidth: 632, marginInline: 'auto', padding: '16px' }}
        >
          <Virtualizer data={rows} scrollRef={scroller} startMargin={16} bufferSize={600}>
            {({ key, content }) => (
              <Box key={key} sx={{ paddingBottom: '12px' }}>
                {content}
              </Box>
            )}
          </Virtualizer>
        </Box>
      </Box>
    </PullToRefresh>
  )
}

function Failed({ onRetry }: { onRetry: () => void }) {
  const translate = useTranslate()
  return (
    <AppFormCard>
      <Typography>{translate.get('workout.assignment.load_failed')}</Typography>
      <RetryButton startIcon={<RefreshRounded />} onRetry={onRetry} />
    </AppFormCard>
  )
}

/** Why, when and by whom the coach's supervision was ended. */
function Cancellation({ assignment }: { assignment: WorkoutAssignmentDetails }) {
  const translate = useTranslate()
  const { cancellationReason, cancelledAtUtc, cancelledByUserId } = assignment
  if (!cancellationReason) return null
  return (
    <AppFormCard>
      <Box sx={{ display: 'flex', gap: '12px' }}>
        <InfoOutlined />
        <Box sx={{ minWidth: 0 }}>
          <Typography variant="titleMedium" component="h3">
            {translate.get('workout.cancel.title')}
          </Typography>
          <WrittenText>{cancellationReason}</WrittenText>
          <Typography variant="bodySmall">
            {cancelledAtUtc ? toCalendarDate(cancelledAtUtc, translate.language) : '—'}
          </Typography>
        </Box>
      </Box>
      {cancelledByUserId && (
        <PersonRow userId={cancelledByUserId} isDeleted={assignment.coachAccountDeleted} />
      )}
    </AppFormCard>
  )
}
