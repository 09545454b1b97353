import AddRounded from '@mui/icons-material/AddRounded'
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import PersonSearchOutlined from '@mui/icons-material/PersonSearchOutlined'
import SearchOffRounded from '@mui/icons-material/SearchOffRounded'
import { Box, Button, LinearProgress, Stack, Typography } from '@mui/material'
import { useEffect, useRef, useState } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import { searchByName } from '@/domain/workout/movements/movement_name'
import type { MovementStrength } from '@/domain/workout/records/one_rep_max'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { SearchField } from '@/presentation/shared/forms/search_field'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PageControls } from '@/presentation/shared/layout/page_controls'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { Virtualizer } from '@/presentation/shared/lists/virtualizer'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { AthleteField } from '../athletes/athlete_field'
import { MovementCategories } from '../movements/movement_categories'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { writeMeasure, writeMeasured } from './measurement_texts'
import type { StrengthCubit } from './strength_cubit'
import { askForStrength } from './strength_form'
import { showStrengthHistory } from './strength_history'

interface StrengthPageProps {
  categoryId: string
  createCubit: () => StrengthCubit
  /** Only for coaches: lets them choose an athlete, and returns the id, or undefined if they cancel. */
  pickAthlete?: () => Promise<string | undefined>
}

/** The strength records of the user, or of an athlete whom a coach chooses. */
export function StrengthPage({ categoryId, createCubit, pickAthlete }: StrengthPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(createCubit)
  const state = useCubitState(cubit)
  const { athleteId, categories, movementCategoryId, movements, page, hasMore, isLoading, failure } = state
  useEffect(() => void cubit.load(), [cubit])

  const hasSubject = !pickAthlete || athleteId !== null
  // The search text only counts in the category for which it was typed.
  const [search, setSearch] = useState({ place: movementCategoryId, text: '' })
  const text = search.place === movementCategoryId ? search.text : ''
  const found = searchByName(movements ?? [], text)
  const scroller = useRef<HTMLDivElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page begins at its top
  useEffect(() => void scroller.current?.scrollTo({ top: 0 }), [athleteId, movementCategoryId, page])

  const pick = async () => {
    const chosen = await pickAthlete?.()
    if (chosen && chosen !== athleteId) await cubit.chooseAthlete(chosen)
  }
  const header = (
    <Stack spacing="12px" sx={{ paddingBottom: '12px' }}>
      {pickAthlete && <AthleteField athleteId={athleteId} onPick={pick} />}
      <Box sx={{ display: 'flex', gap: '12px' }}>
        <InfoOutlined color="primary" />
        <Typography variant="bodySmall">{translate.get('workout.records.strength_hint')}</Typography>
      </Box>
      {categories.length > 0 && (
        <MovementCategories
          categories={categories}
          selectedId={movementCategoryId}
          onSelected={cubit.selectCategory}
        />
      )}
      {movementCategoryId && (
        <SearchField
          hint={translate.get('workout.movement.search_hint')}
          value={text}
          onChanged={(next) => setSearch({ place: movementCategoryId, text: next })}
        />
      )}
      <PageControls
        page={page}
        hasNext={hasMore}
        busy={isLoading}
        onPrevious={() => cubit.turnTo(page - 1)}
        onNext={() => cubit.turnTo(page + 1)}
        hintKey="workout.movement.page_search_hint"
      />
      {failure && movements !== null && <RetryButton onRetry={cubit.retry} />}
    </Stack>
  )

  const nothing = () => {
    if (!hasSubject) {
      return (
        <AppFeedback icon={PersonSearchOutlined} title={translate.get('workout.records.choose_athlete')} />
      )
    }
    if (movements === null) {
      if (!failure) return <WorkoutSectionSkeleton cards={4} />
      return (
        <AppRetryFeedback
          icon={CloudOffRounded}
          title={translate.get('workout.one_rep_max.load_failed')}
          message={translate.explain(failure)}
          onRetry={cubit.retry}
        />
      )
    }
    if (movements.length > 0) {
      return <AppFeedback icon={SearchOffRounded} title={translate.get('workout.movement.no_results')} />
    }
    const withoutCategories = pickAthlete
      ? 'workout.movement.no_category'
      : 'workout.one_rep_max.member_empty'
    return (
      <AppFeedback
        icon={FitnessCenterRounded}
        title={translate.get(categories.length > 0 ? 'workout.one_rep_max.empty' : withoutCategories)}
      />
    )
  }
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold
        fixed
        title={translate.get('workout.one_rep_max.title')}
        barBottom={isLoading && movements !== null && <LinearProgress color="inherit" />}
      >
        <PullToRefresh onRefresh={cubit.load}>
          <Box ref={scroller} sx={{ height: '100%', overflow: 'auto', overflowAnchor: 'none' }}>
            <Box sx={{ maxWidth: 760, marginInline: 'auto', padding: '12px 16px' }}>
              <Virtualizer scrollRef={scroller} startMargin={12} keepMounted={[0]}>
                {header}
                {found.map((movement) => (
                  <StrengthCard
                    key={movement.movementId}
                    movement={movement}
                    onAdd={() =>
                      askForStrength(navigator, { movement, save: (value) => cubit.add(movement, value) })
                    }
                    onOpenHistory={() =>
                      showStrengthHistory(navigator, {
                        name: movement.name,
                        createList: () => cubit.createHistory(movement),
                      })
                    }
                  />
                ))}
              </Virtualizer>
              {found.length === 0 && nothing()}
            </Box>
          </Box>
        </PullToRefresh>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

interface StrengthCardProps {
  movement: MovementStrength
  onAdd: () => void
  onOpenHistory: () => void
}

function StrengthCard({ movement, onAdd, onOpenHistory }: StrengthCardProps) {
  const translate = useTranslate()
  const { name, latestValueKg, latestMeasuredAtUtc } = movement
  return (
    <Box sx={{ paddingBottom: '8px' }}>
      <Box
        component="section"
        sx={({ roles }) => ({
          padding: '16px 16px 8px',
          borderRadius: '20px',
          backgroundColor: roles.surfaceContainerLow,
        })}
      >
        <WrittenText variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
          {name}
        </WrittenText>
        {latestValueKg === null ? (
          <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
            {translate.get('workout.one_rep_max.no_record')}
          </Typography>
        ) : (
          <Typography variant="bodyMedium">
            {/* Isolated: the Latin letters of "1RM" would change the order of number and date in Persian. */}
            <bdi>{translate.get('workout.one_rep_max.latest')}</bdi>:{' '}
            <bdi>
              <strong>{writeMeasured('weightKg', writeMeasure(latestValueKg, translate), translate)}</strong>
            </bdi>
            {latestMeasuredAtUtc && ` · ${toCalendarDate(latestMeasuredAtUtc, translate.language)}`}
          </Typography>
        )}
        <Box
          sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px', marginTop: '4px', marginInlineStart: '-12px' }}
        >
          <Button startIcon={<AddRounded />} onClick={onAdd}>
            {translate.get('workout.one_rep_max.add')}
          </Button>
          <Button startIcon={<HistoryRounded />} onClick={onOpenHistory}>
            {translate.get('workout.member.history')}
          </Button>
        </Box>
      </Box>
    </Box>
  )
}
