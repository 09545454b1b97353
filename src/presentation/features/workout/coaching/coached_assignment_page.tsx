import CancelOutlined from '@mui/icons-material/CancelOutlined'
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import EventRounded from '@mui/icons-material/EventRounded'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import { Box, Button, IconButton, LinearProgress, Stack, type SvgIcon } from '@mui/material'
import { type MouseEvent, type ReactNode, useMemo, useState } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import { canCancel, type WorkoutAssignmentDetails } from '@/domain/workout/assignments/workout_assignment'
import { useNavigator, useStayWhile } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { WorkoutProgressSummary } from '../shared/workout_progress_summary'
import { WorkoutPageSkeleton, WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { AssignmentOverview } from './assignment_overview'
import { askForCancellation } from './cancel_dialog'
import type { CoachedAssignmentCubit, CoachedAssignmentState } from './coached_assignment_cubit'

interface CoachedAssignmentPageProps {
  categoryId: string
  createCubit: () => CoachedAssignmentCubit
  /** Builds the list of sessions, whose results the coach can record for the athlete. */
  buildSessions: () => ReactNode
  onOpenAthlete: (athleteId: string) => void
  onOpenOrders: (assignment: WorkoutAssignmentDetails) => void
  onOpenHistory: (assignment: WorkoutAssignmentDetails) => void
}

const sections = ['plan', 'progress'] as const

/** An athlete's program, as their coach sees it. */
export function CoachedAssignmentPage({
  categoryId,
  createCubit,
  buildSessions,
  onOpenAthlete,
  onOpenOrders,
  onOpenHistory,
}: CoachedAssignmentPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const { assignment, isLoading, failure, isCancelling } = state
  const [section, setSection] = useState<(typeof sections)[number]>('plan')
  const [refreshes, setRefreshes] = useState(0)
  useNotices(cubit)
  useStayWhile(isCancelling)
  useLoadInFront(cubit.load)
  // biome-ignore lint/correctness/useExhaustiveDependencies: built again only for a refresh, not for each rendering
  const sessions = useMemo(() => <Box key={refreshes}>{buildSessions()}</Box>, [refreshes])

  const refreshSessions = () => setRefreshes((count) => count + 1)
  const refresh = async () => {
    refreshSessions()
    await cubit.load()
  }
  const cancel = async () => {
    const reason = await askForCancellation(navigator)
    if (!reason) return
    await cubit.cancel(reason)
    // After the cancellation, the coach may no longer record results.
    refreshSessions()
  }
  const openMenu = async ({ currentTarget: anchor }: MouseEvent) => {
    const label = translate.get('workout.details.action.cancel')
    const act = await showPopupMenu(navigator, {
      anchor,
      label: translate.get('label.menu'),
      items: [{ value: cancel, icon: CancelOutlined, label, isDestructive: true }],
    })
    await act?.()
  }

  const isCancellable = assignment !== null && canCancel(assignment)
  const isBusy = isCancelling || isLoading || failure !== null
  const content = () => {
    if (!assignment) {
      if (!failure) return <WorkoutPageSkeleton cards={4} />
      return (
        <AppRetryFeedback
          icon={CloudOffRounded}
          title={translate.get('workout.assignment.load_failed')}
          message={translate.explain(failure)}
          onRetry={cubit.load}
        />
      )
    }
    const { athleteId, isSelfAssigned, status, cancellationReason, canManage } = assignment
    const isUnpaid = status === 'pendingPayment'
    return (
      <Stack spacing="12px" sx={{ maxWidth: 880, marginInline: 'auto', padding: '16px' }}>
        {isLoading && <LinearProgress />}
        <AssignmentOverview assignment={assignment} onOpenAthlete={() => onOpenAthlete(athleteId)} />
        {failure && <Note icon={CloudOffRounded}>{translate.get('workout.assignment.load_failed')}</Note>}
        {isUnpaid && !isSelfAssigned && (
          <>
            <Note icon={InfoOutlined}>{translate.get('workout.details.pending_payment')}</Note>
            <Button
              variant="outlined"
              startIcon={<ReceiptLongOutlined />}
              onClick={() => onOpenOrders(assignment)}
            >
              {translate.get('workout.order.title')}
            </Button>
          </>
        )}
        {cancellationReason && (
          <Note icon={InfoOutlined} title={translate.get('workout.cancel.title')}>
            {cancellationReason}
          </Note>
        )}
        {!canManage && !isUnpaid && (
          <Note icon={InfoOutlined}>{translate.get('workout.details.read_only')}</Note>
        )}
        <AppSegmentedSwitch
          values={sections}
          selected={section}
          labelOf={(value) => translate.get(`workout.details.${value}`)}
          onChanged={setSection}
        />
        {section === 'plan' ? (
          <>
            {assignment.sessions.length === 0 && (
              <Note icon={InfoOutlined}>
                {translate.get(
                  isUnpaid ? 'workout.assignment.sessions_after_payment' : 'workout.assignment.no_sessions',
                )}
              </Note>
            )}
            {sessions}
          </>
        ) : (
          <Progress
            {...state}
            assignment={assignment}
            onRetry={cubit.load}
            onOpenHistory={() => onOpenHistory(assignment)}
          />
        )}
      </Stack>
    )
  }
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold
        title={translate.get('workout.details.title')}
        fixed
        actions={
          <>
            {assignment && !assignment.isSelfAssigned && (
              <IconButton
                aria-label={translate.get('workout.order.title')}
                disabled={isCancelling}
                onClick={() => onOpenOrders(assignment)}
              >
                <ReceiptLongOutlined />
              </IconButton>
            )}
            {isCancellable && assignment.canExecute && (
              <IconButton aria-label={translate.get('label.menu')} disabled={isBusy} onClick={openMenu}>
                <MoreVertRounded />
              </IconButton>
            )}
          </>
        }
        bottom={
          isCancellable &&
          // If the coach may run the sessions, this button is in the menu instead, where it is less in the way.
          !assignment.canExecute && (
            <FormActionBar
              primaryLabel={translate.get('workout.details.action.cancel')}
              primaryIcon={CancelOutlined}
              busy={isCancelling}
              onPrimary={isBusy ? undefined : cancel}
              showSecondary={false}
            />
          )
        }
      >
        <PullToRefresh onRefresh={refresh}>
          <Box sx={{ height: '100%', overflow: 'auto' }}>{content()}</Box>
        </PullToRefresh>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

interface ProgressProps extends Pick<CoachedAssignmentState, 'progress'> {
  assignment: WorkoutAssignmentDetails
  onRetry: () => void
  onOpenHistory: () => void
}

/** How far the athlete is, and what comes next. */
function Progress({ assignment: { status }, progress: known, onRetry, onOpenHistory }: ProgressProps) {
  const translate = useTranslate()
  const progress = known === 'loading' ? null : known
  const next = status === 'active' || status === 'scheduled' ? progress?.nextSessionName : null
  const date = progress?.nextSessionDate
  return (
    <>
      {known === 'loading' && <WorkoutSectionSkeleton cards={1} />}
      {progress && <WorkoutProgressSummary progress={progress} />}
      {known === null && (
        <>
          <Note icon={InfoOutlined}>{translate.get('workout.details.progress_unavailable')}</Note>
          <RetryButton startIcon={<RefreshRounded />} onRetry={onRetry} />
        </>
      )}
      {next && (
        <Note icon={EventRounded} title={next}>
          {date &&
            `${translate.get('workout.execution.suggested_date')}: ${toCalendarDate(date, translate.language)}`}
        </Note>
      )}
      <Button variant="outlined" startIcon={<HistoryRounded />} onClick={onOpenHistory}>
        {translate.get('workout.assignment.session_history')}
      </Button>
    </>
  )
}

interface NoteProps {
  icon: typeof SvgIcon
  title?: string
  children: ReactNode
}

function Note({ icon: Icon, title, children }: NoteProps) {
  return (
    <AppFormCard>
      <Box sx={{ display: 'flex', gap: '12px' }}>
        <Icon color="primary" sx={{ fontSize: 20 }} />
        <Box sx={{ minWidth: 0 }}>
          {title && (
            <WrittenText variant="titleSmall" component="h3">
              {title}
            </WrittenText>
          )}
          <WrittenText variant="bodyMedium">{children}</WrittenText>
        </Box>
      </Box>
    </AppFormCard>
  )
}
