import GroupsRounded from '@mui/icons-material/GroupsRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import PrivacyTipOutlined from '@mui/icons-material/PrivacyTipOutlined'
import { Box, Stack } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { SportsRelationship } from '@/domain/sports_profile/sports_profile_actions'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer } from '@/presentation/shared/feedback/app_shimmer'
import { SkeletonListTile } from '@/presentation/shared/feedback/skeleton_list_tile'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { InfoNotice } from '../info_notice'
import { PersonCard } from '../person_card'
import { SportsProfileRouteBuilder } from '../routing/sports_profile_route_builder'
import { sportsCollaborationDuration } from './collaboration_duration'

interface SportsRelationshipHistoryPageProps {
  accountId: string
  title: TextKey
  createCubit: () => PagedCubit<SportsRelationship>
}

/** The people with whom a user works or has worked in a sport. */
export function SportsRelationshipHistoryPage({
  accountId,
  title,
  createCubit,
}: SportsRelationshipHistoryPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const routes = useService(SportsProfileRouteBuilder)
  const list = useOwned(createCubit)
  const hasUnavailableNames = useCubitState(list, ({ items }) => items.some((item) => item.isNameUnavailable))
  useLoadInFront(list.load)
  return (
    <AppScaffold title={translate.get(title)} fixed>
      <ProfileRefreshScope>
        <PagedList
          list={list}
          keyOf={keyOf}
          header={
            hasUnavailableNames ? (
              <InfoNotice icon={InfoOutlined} text={translate.get('sports.history.identities_unavailable')} />
            ) : (
              <InfoNotice icon={PrivacyTipOutlined} text={translate.get('sports.history.visibility')} />
            )
          }
          skeleton={<PeopleSkeleton />}
          empty={<AppFeedback icon={GroupsRounded} title={translate.get('sports.history.empty')} />}
        >
          {({ userId, categoryId, role, fullName, active, durationSeconds }) => (
            <PersonCard
              userId={userId}
              fullName={fullName}
              otherwise={translate.get(role === 'mentor' ? 'label.mentor' : 'workout.mentor.athlete')}
              subtitle={
                <>
                  <Box
                    component="span"
                    sx={({ roles }) => ({ fontWeight: 600, ...(active && { color: roles.primary }) })}
                  >
                    {translate.get(active ? 'label.relationship_active' : 'sports.history.former')}
                  </Box>
                  {` · ${sportsCollaborationDuration(translate, durationSeconds)}`}
                </>
              }
              onTap={() =>
                void navigator.push(() => routes.buildProfile({ accountId, userId, categoryId, role }))
              }
            />
          )}
        </PagedList>
      </ProfileRefreshScope>
    </AppScaffold>
  )
}

const keyOf = ({ userId }: SportsRelationship) => userId

/** Shown while a list of people is loading. */
export function PeopleSkeleton() {
  return (
    <AppShimmer>
      <Stack spacing="8px">
        {[1, 2, 3, 4, 5, 6].map((place) => (
          <Box key={place} sx={{ padding: '12px 16px' }}>
            <SkeletonListTile avatarSize={52} lastLineWidth={0.5} />
          </Box>
        ))}
      </Stack>
    </AppShimmer>
  )
}
