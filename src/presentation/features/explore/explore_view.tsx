import GridViewRounded from '@mui/icons-material/GridViewRounded'
import PeopleOutlineRounded from '@mui/icons-material/PeopleOutlineRounded'
import ViewAgendaOutlined from '@mui/icons-material/ViewAgendaOutlined'
import { Box, Stack, ToggleButton, ToggleButtonGroup, Typography } from '@mui/material'
import { useCallback, useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { SearchUser } from '@/domain/explore/search_user'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { SportsProfileRouteBuilder } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { guidePage, guideStep } from '@/presentation/shared/guide/guide_marks'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import { countActive, scopeOf } from './explore_choices'
import type { ExploreCubit, ExploreState } from './explore_cubit'
import { ExploreFilterBar } from './explore_filter_bar'
import { showExploreFilters } from './explore_filter_sheet'
import { FoundPersonRow, FoundPersonTile } from './found_person'

interface ExploreViewProps {
  accountId: string
  createCubit: () => ExploreCubit
}

/** The tab for finding coaches and athletes. At first, it searches in the sport of the selected workspace. */
export function ExploreView({ accountId, createCubit }: ExploreViewProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const profiles = useService(SportsProfileRouteBuilder)
  const cubit = useOwned(createCubit, accountId)
  const { choices, openCategoryId, total, layout } = useCubitState(cubit)
  const { selected } = useWorkspaces(accountId)
  const categoryId = selected?.categoryId ?? null
  useEffect(() => void cubit.openCategory(categoryId), [cubit, categoryId])

  const scope = scopeOf(choices, openCategoryId)
  const { role } = choices
  const open = useCallback(
    ({ userId, memberships }: SearchUser) =>
      void navigator.push(() =>
        profiles.buildProfile({
          accountId,
          userId,
          categoryId: scope.categoryId,
          memberships,
          role: role ?? undefined,
        }),
      ),
    [navigator, profiles, accountId, scope.categoryId, role],
  )
  const isGrid = layout === 'grid'
  const hasFound = useCubitState(cubit.people, ({ items }) => items.length > 0)
  const isAnswered = useCubitState(
    cubit.people,
    ({ loading, failure }) => loading !== 'first' && failure === null,
  )
  const isNarrowed = countActive(choices) > 0
  return (
    <ProfileRefreshScope showWorkspaceNames categoryId={scope.categoryId ?? undefined}>
      <PagedList
        list={cubit.people}
        keyOf={({ userId }) => userId}
        columns={isGrid ? 3 : 1}
        skeleton={<Skeleton isGrid={isGrid} />}
        header={
          <Stack
            {...guidePage('explore', {
              isReady: isAnswered,
              without: hasFound ? [] : ['explore.display', 'explore.person'],
            })}
            spacing="12px"
            sx={{ paddingBottom: '4px' }}
          >
            <ExploreFilterBar
              choices={choices}
              onOpen={() => showExploreFilters(navigator, translate, cubit)}
              onClear={cubit.clear}
            />
            <ResultsHeader total={total} layout={layout} onArrange={cubit.arrange} />
          </Stack>
        }
        empty={
          <AppFeedback
            icon={PeopleOutlineRounded}
            title={translate.get('label.explore_empty')}
            message={isNarrowed ? translate.get('label.explore_empty_description') : undefined}
            action={isNarrowed ? cubit.clear : undefined}
            actionLabel={translate.get('label.reset')}
          />
        }
      >
        {(person) =>
          isGrid ? (
            <FoundPersonTile person={person} onTap={open} />
          ) : (
            <FoundPersonRow
              person={person}
              onTap={open}
              hidesRole={role !== null}
              hidesGender={choices.gender !== null}
            />
          )
        }
      </PagedList>
    </ProfileRefreshScope>
  )
}

interface ResultsHeaderProps extends Pick<ExploreState, 'total' | 'layout'> {
  onArrange: (layout: ExploreState['layout']) => void
}

function ResultsHeader({ total, layout, onArrange }: ResultsHeaderProps) {
  const translate = useTranslate()
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
      <PeopleOutlineRounded color="primary" />
      <Typography role="status" variant="titleSmall" sx={{ flex: 1, fontWeight: 700 }}>
        {total === null ? translate.get('label.results') : translate.get('label.results_count', { n: total })}
      </Typography>
      <ToggleButtonGroup
        {...guideStep('explore.display')}
        exclusive
        size="small"
        value={layout}
        onChange={(_, chosen: ExploreState['layout'] | null) => chosen && onArrange(chosen)}
      >
        <ToggleButton value="grid" aria-label={translate.get('label.grid_view')}>
          <GridViewRounded fontSize="small" />
        </ToggleButton>
        <ToggleButton value="list" aria-label={translate.get('label.list_view')}>
          <ViewAgendaOutlined fontSize="small" />
        </ToggleButton>
      </ToggleButtonGroup>
    </Box>
  )
}

function Skeleton({ isGrid }: { isGrid: boolean }) {
  return (
    <AppShimmer>
      {isGrid ? (
        <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', gap: '8px' }}>
          {Array.from({ length: 12 }, (_, index) => index).map((index) => (
            <AppShimmerPlaceholder key={index} radius={16} sx={{ aspectRatio: '0.72' }} />
          ))}
        </Box>
      ) : (
        Array.from({ length: 7 }, (_, index) => index).map((index) => (
          <Box key={index} sx={{ display: 'flex', gap: '12px', padding: '12px', alignItems: 'center' }}>
            <AppShimmerPlaceholder width={56} height={56} circle />
            <Stack spacing="8px" sx={{ flex: 1 }}>
              <AppShimmerPlaceholder width={132} height={12} radius={6} />
              <AppShimmerPlaceholder height={10} radius={6} />
              <AppShimmerPlaceholder width={96} height={10} radius={6} />
            </Stack>
          </Box>
        ))
      )}
    </AppShimmer>
  )
}
