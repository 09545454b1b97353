/*
 * Builds a coach's home page from one statistics object: a title with a button for a new program,
 * a row of totals, and two panels for training days and follow-up. It keeps no state; each tile
 * gets its number and a callback, and the callbacks that serve several tiles get an argument that
 * says which list to open. Only the tiles for today and tomorrow depend on the day of the numbers.
 * The other counts are shown even if they come from another day.
 */
import AddRounded from '@mui/icons-material/AddRounded'
import AssignmentRounded from '@mui/icons-material/AssignmentRounded'
import CalendarMonthRounded from '@mui/icons-material/CalendarMonthRounded'
import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import GroupRounded from '@mui/icons-material/GroupRounded'
import LibraryBooksRounded from '@mui/icons-material/LibraryBooksRounded'
import NotificationsActiveOutlined from '@mui/icons-material/NotificationsActiveOutlined'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Box, Button, Stack, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import type { ActivityKind } from '@/domain/workout/dashboards/dashboard_lists_repository'
import type { MentorStatistics } from '@/domain/workout/dashboards/dashboard_statistics'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { DashboardTitle } from './dashboard_title'
import { PaymentTile, RenewalsTile, TrainingDayTile } from './mentor_tiles'
import { MetricTile, metricsStyle } from './metric_tile'

/**
 * The component gathers the callbacks below into one object named `on`, so a new callback added
 * here can be used there without a change to the parameter list.
 */
interface MentorDashboardProps {
  statistics: MentorStatistics
  /** False for the numbers of another day. */
  isOfToday: boolean
  workspace: UserWorkspace
  onCreateProgram: () => void
  onOpenPrograms: () => void
  onOpenAthletes: () => void
  onOpenAssignments: () => void
  /**
   * One callback serves the lists for today, for tomorrow and for programs that expire; the kind
   * selects the list.
   */
  onOpenActivity: (kind: ActivityKind) => void
  /** `status`: shows only orders with this status, as the service names it. */
  onOpenOrders: (status?: string) => void
}

/** What a coach's athletes do, and what waits for the coach. */
export function MentorDashboard({ statistics, isOfToday, workspace, ...on }: MentorDashboardProps) {
  const translate = useTranslate()
  // Asks for grouped digits, as the day, renewal and payment tiles do for their own counts, so
  // large numbers look alike on the whole page.
  const write = (value: number) => formatNumber(value, translate.language, { grouped: true })
  // If the numbers are from another day, both day tiles get null for the sessions and show a dash.
  // The completed count is still passed, but the tile ignores it in that case. The failed payments
  // are highlighted from a count of 1, while pending ones stay plain at any count. The button for
  // all orders calls `onOpenOrders` inside an arrow function: passed directly, it would receive
  // the click event as its status.
  return (
    <Stack spacing="16px">
      <DashboardTitle
        caption={translate.get('workout.dashboard.overview')}
        workspace={workspace}
        action={
          <Button variant="filled" startIcon={<AddRounded />} onClick={on.onCreateProgram}>
            {translate.get('workout.dashboard.new_program')}
          </Button>
        }
      />
      <Box sx={metricsStyle}>
        <div>
          <MetricTile
            icon={GroupRounded}
            value={write(statistics.activeAthletes)}
            label={translate.get('workout.mentor.active_athletes')}
            onOpen={on.onOpenAthletes}
          />
          <MetricTile
            icon={AssignmentRounded}
            value={write(statistics.activeOnlyAssignments)}
            label={translate.get('workout.dashboard.active')}
            onOpen={on.onOpenAssignments}
          />
          <MetricTile
            icon={LibraryBooksRounded}
            value={write(statistics.activePrograms)}
            label={translate.get('workout.dashboard.ready')}
            onOpen={on.onOpenPrograms}
          />
        </div>
      </Box>
      <Box sx={panelsStyle}>
        <div>
          <Panel icon={CalendarMonthRounded} title={translate.get('workout.dashboard.training')}>
            <Box sx={pairStyle}>
              <div>
                <TrainingDayTile
                  title={translate.get('workout.dashboard.today')}
                  sessions={isOfToday ? statistics.todaySessions : null}
                  completed={statistics.todayCompleted}
                  isHighlighted
                  onOpen={() => on.onOpenActivity('today')}
                />
                <TrainingDayTile
                  title={translate.get('workout.dashboard.tomorrow')}
                  sessions={isOfToday ? statistics.tomorrowSessions : null}
                  completed={statistics.tomorrowCompleted}
                  onOpen={() => on.onOpenActivity('tomorrow')}
                />
              </div>
            </Box>
          </Panel>
          <Panel icon={NotificationsActiveOutlined} title={translate.get('workout.dashboard.follow_up')}>
            <RenewalsTile
              count={statistics.expiringAssignments}
              onOpen={() => on.onOpenActivity('expiring')}
            />
            <Box sx={[pairStyle, { marginTop: '12px' }]}>
              <div>
                <PaymentTile
                  icon={ReceiptLongOutlined}
                  count={statistics.awaitingPaymentOrders}
                  label={translate.get('workout.dashboard.pending_payment')}
                  onOpen={() => on.onOpenOrders('PendingPayment')}
                />
                <PaymentTile
                  icon={ErrorOutlineRounded}
                  count={statistics.failedPaymentOrders}
                  label={translate.get('workout.dashboard.failed_payment')}
                  isAlert={statistics.failedPaymentOrders > 0}
                  onOpen={() => on.onOpenOrders('Failed')}
                />
              </div>
            </Box>
            <Box sx={{ marginTop: '4px', textAlign: 'right' }}>
              <Button onClick={() => on.onOpenOrders()}>{translate.get('workout.management.orders')}</Button>
            </Box>
          </Panel>
        </div>
      </Box>
    </Stack>
  )
}

/**
 * Draws the frame and heading that both panels share. The title arrives already translated, and
 * the children bring their own layout, since one panel holds a single pair of tiles and the other
 * stacks several rows.
 */
function Panel({
  icon: Icon,
  title,
  children,
}: {
  /**
   * The component itself and not an element, so that Panel can set its color. It is renamed to
   * `Icon` because JSX takes a tag in lower case for an HTML element.
   */
  icon: typeof SvgIcon
  title: string
  children: ReactNode
}) {
  return (
    <Box
      component="section"
      sx={({ roles }) => ({
        padding: '16px',
        border: `1px solid ${withAlpha(roles.outlineVariant, 0.5)}`,
        borderRadius: '20px',
        backgroundColor: roles.surface,
      })}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', marginBottom: '16px' }}>
        <Icon color="primary" />
        <Typography variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
          {title}
        </Typography>
      </Box>
      {children}
    </Box>
  )
}

/**
 * The grid sits on the inner div because an element cannot be measured by its own container query;
 * `pairStyle` is nested for the same reason. The width that counts is that of the page area, not
 * of the window. From 760px on there are two columns: at 776px, the gap leaves 760px, which is
 * split into about 422px and 338px. Below that the panels are stacked. `alignItems` lets the
 * shorter panel keep its own height instead of being stretched.
 */
const panelsStyle = {
  containerType: 'inline-size',
  '& > div': {
    display: 'grid',
    gap: '16px',
    alignItems: 'start',
    '@container (width >= 760px)': { gridTemplateColumns: '5fr 4fr' },
  },
} as const

/** Places two tiles side by side, or one below the other if there is not enough space. */
const pairStyle = {
  containerType: 'inline-size',
  '& > div': {
    display: 'grid',
    gap: '12px',
    gridTemplateColumns: 'repeat(2, minmax(0, 1fr))',
    '@container (width < 13.75rem)': { gridTemplateColumns: '1fr' },
  },
} as const
