import MarkEmailUnreadOutlined from '@mui/icons-material/MarkEmailUnreadOutlined'
import { Box, Tab, Tabs } from '@mui/material'
import { useState } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import {
  requestDirections,
  type WorkspaceRelationshipRequest,
  type WorkspaceRequestDirection,
} from '@/domain/sports_profile/relationship_request'
import { roleIn } from '@/domain/sports_profile/workspace_relationship'
import { type UserWorkspace, workspaceName } from '@/domain/workspace/user_workspace'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useEffects, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { LazyIndexedStack } from '@/presentation/shared/layout/lazy_indexed_stack'
import { useSwipe } from '@/presentation/shared/layout/use_swipe'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import { PeopleSkeleton } from '../history/sports_relationship_history_page'
import { useRelationshipReports } from '../relationship/use_relationship_reports'
import { SportsProfileRouteBuilder } from '../routing/sports_profile_route_builder'
import type { RelationshipRequestsCubit } from './relationship_requests_cubit'
import { RequestCard } from './request_card'

interface SportsWorkspaceRequestsPageProps {
  accountId: string
  initialDirection: WorkspaceRequestDirection
  createCubit: (workspace: UserWorkspace | null) => RelationshipRequestsCubit
}

const labels = { incoming: 'label.incoming_requests', outgoing: 'label.outgoing_requests' } as const
const emptyLabels = {
  incoming: 'label.no_incoming_requests',
  outgoing: 'label.no_outgoing_requests',
} as const

/** The requests to work together that the account has received and sent in the open workspace. */
export function SportsWorkspaceRequestsPage({
  accountId,
  initialDirection,
  createCubit,
}: SportsWorkspaceRequestsPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const routes = useService(SportsProfileRouteBuilder)
  const { selected } = useWorkspaces(accountId)
  const cubit = useOwned(() => createCubit(selected), selected?.id)
  const counts = {
    incoming: useCubitState(cubit.lists.incoming, ({ items }) => items.length),
    outgoing: useCubitState(cubit.lists.outgoing, ({ items }) => items.length),
  }
  const [shown, setShown] = useState(requestDirections.indexOf(initialDirection))
  const swipe = useSwipe((step) => setShown((tab) => (requestDirections[tab + step] ? tab + step : tab)))
  useLoadInFront(cubit.load)

  const openProfile = ({ counterpartUserId: userId, categoryId, type }: WorkspaceRelationshipRequest) =>
    void navigator.push(() => routes.buildProfile({ accountId, userId, categoryId, role: roleIn(type) }))
  const tell = useRelationshipReports(accountId)
  const hasStayed = useHasStayed()
  useEffects(cubit, (report) => {
    if (report.type !== 'answered') tell(report)
    else if (hasStayed()) openProfile(report.request)
  })

  const labelOf = (direction: WorkspaceRequestDirection) => {
    const count = counts[direction]
    const label = translate.get(labels[direction])
    return count > 0 ? `${label} (${formatNumber(count, translate.language)})` : label
  }
  return (
    <AppScaffold
      title={translate.get('label.workspace_requests')}
      fixed
      barBottom={
        <Tabs value={shown} onChange={(_, tab: number) => setShown(tab)} variant="fullWidth">
          {requestDirections.map((direction) => (
            <Tab key={direction} label={labelOf(direction)} sx={{ minWidth: 0, paddingInline: '4px' }} />
          ))}
        </Tabs>
      }
    >
      <ProfileRefreshScope>
        <Box {...swipe} sx={{ height: '100%' }}>
          <LazyIndexedStack
            index={shown}
            pages={requestDirections.map((direction) => () => (
              <PagedList
                list={cubit.lists[direction]}
                keyOf={({ id }) => id}
                doLinger
                skeleton={<PeopleSkeleton />}
                empty={
                  <AppFeedback
                    icon={MarkEmailUnreadOutlined}
                    title={translate.get(emptyLabels[direction])}
                    message={translate.get('label.pull_to_refresh')}
                  />
                }
              >
                {(request, place) => (
                  <RequestCard
                    request={request}
                    place={place}
                    sport={selected ? workspaceName(selected, translate.language) : ''}
                    cubit={cubit}
                    onOpen={() => openProfile(request)}
                  />
                )}
              </PagedList>
            ))}
          />
        </Box>
      </ProfileRefreshScope>
    </AppScaffold>
  )
}
