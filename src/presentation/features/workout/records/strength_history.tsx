import CloseRounded from '@mui/icons-material/CloseRounded'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { Box, IconButton, Typography } from '@mui/material'
import { useEffect } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { OneRepMax } from '@/domain/workout/records/one_rep_max'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { useOwned } from '@/platform/state_holders/hooks'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { writeMeasure, writeMeasured } from './measurement_texts'

interface StrengthHistoryProps {
  name: string
  createList: () => PagedCubit<OneRepMax>
}

export const showStrengthHistory = (navigator: AppNavigator, history: StrengthHistoryProps) =>
  navigator.push(() => <StrengthHistory {...history} />, { kind: 'sheet', label: history.name })

/** How somebody's strength in one movement has changed. */
function StrengthHistory({ name, createList }: StrengthHistoryProps) {
  const translate = useTranslate()
  const close = useClose()
  const list = useOwned(createList)
  useEffect(() => void list.load(), [list])
  return (
    <Box
      sx={{
        display: 'flex',
        flexDirection: 'column',
        width: '100%',
        maxWidth: 720,
        height: '85dvh',
        marginInline: 'auto',
      }}
    >
      <SheetHandle />
      <Box sx={{ display: 'flex', alignItems: 'start', gap: '12px', paddingInline: '16px' }}>
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography variant="titleLarge" component="h2">
            {translate.get('workout.member.history')}
          </Typography>
          <WrittenText variant="bodyMedium">{name}</WrittenText>
        </Box>
        <IconButton aria-label={translate.get('label.close')} onClick={() => close()}>
          <CloseRounded />
        </IconButton>
      </Box>
      <Box sx={{ flex: 1, minHeight: 0 }}>
        <PagedList
          list={list}
          keyOf={({ id }) => id}
          skeleton={<WorkoutSectionSkeleton cards={3} />}
          empty={
            <AppFeedback icon={HistoryRounded} title={translate.get('workout.one_rep_max.empty_history')} />
          }
        >
          {({ valueKg, measuredAtUtc, isCoachReported }) => (
            <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px', padding: '8px' }}>
              <HistoryRounded color="primary" />
              <Box sx={{ minWidth: 0 }}>
                <Typography variant="titleMedium" component="p">
                  {writeMeasured('weightKg', writeMeasure(valueKg, translate), translate)}
                </Typography>
                <Typography variant="bodySmall">
                  {toCalendarDate(measuredAtUtc, translate.language)}
                  {' · '}
                  {translate.get(`workout.one_rep_max.source_${isCoachReported ? 'coach' : 'athlete'}`)}
                </Typography>
              </Box>
            </Box>
          )}
        </PagedList>
      </Box>
    </Box>
  )
}
