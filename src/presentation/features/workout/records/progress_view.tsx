import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import ShowChartRounded from '@mui/icons-material/ShowChartRounded'
import { Box, Stack, Typography } from '@mui/material'
import { useEffect } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { formatNumber } from '@/core/formats/format_number'
import type { Language } from '@/core/texts/language'
import { useTranslate } from '@/core/texts/translate'
import type { ColorRole } from '@/core/theme/color_roles'
import type { MeasurementPoint, MeasurementProgress } from '@/domain/workout/records/body_measurement'
import { allMeasurementFields, type MeasurementField } from '@/domain/workout/records/measurement_field'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import {
  choiceRowHeight,
  HorizontalScrollIndicator,
} from '@/presentation/shared/layout/horizontal_scroll_indicator'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { WorkoutTag } from '../shared/workout_tag'
import { ChoiceChips } from './choice_chips'
import { LineChart } from './line_chart'
import { labelOf, writeMeasured } from './measurement_texts'
import { measurementPeriods, type ProgressCubit } from './progress_cubit'
import { ProgressDates, pickProgressDay } from './progress_dates'

interface ProgressViewProps {
  /** The calendar in which months are counted depends on the language. */
  createCubit: (language: Language) => ProgressCubit
  /** The last day that a measurement can have. */
  today: Date
  /** A new number loads the values again, for example because a measurement was added or deleted. */
  revision: number
}

/** Shows how the values of one field have changed, as a part of a page. */
export function ProgressView({ createCubit, today, revision }: ProgressViewProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(() => createCubit(translate.language), translate.language)
  const { field, period, from, to, progress, isLoading, failure } = useCubitState(cubit)
  // biome-ignore lint/correctness/useExhaustiveDependencies: loads again for each revision
  useEffect(() => void cubit.load(), [cubit, revision])

  const pickDay = async (end: 'from' | 'to') => {
    const day = await pickProgressDay(navigator, {
      ...{ end, today, day: end === 'from' ? from : to },
      isPossible: (chosen) => cubit.isRange({ from, to, [end]: chosen }),
    })
    if (day) await cubit.selectDays({ [end]: day })
  }
  const content = () => {
    if (!cubit.isRange({ from, to })) return translate.get('workout.progress.invalid_range')
    if (isLoading) return <WorkoutSectionSkeleton cards={2} />
    if (failure) {
      return (
        <AppRetryFeedback
          icon={CloudOffRounded}
          title={translate.get('workout.progress.load_failed')}
          message={translate.explain(failure)}
          onRetry={cubit.load}
        />
      )
    }
    if (progress && progress.points.length > 0) return <Progress field={field} progress={progress} />
    return (
      <AppFeedback
        icon={ShowChartRounded}
        title={translate.get('workout.progress.empty')}
        message={translate.get('workout.progress.empty_hint')}
      />
    )
  }
  return (
    <Stack spacing="12px">
      <Box sx={{ height: choiceRowHeight }}>
        <HorizontalScrollIndicator>
          <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', height: '100%' }}>
            <ChoiceChips
              values={allMeasurementFields}
              selected={field}
              labelOf={(one) => labelOf(one, translate)}
              onSelected={(one) => one !== field && void cubit.selectField(one)}
            />
          </Box>
        </HorizontalScrollIndicator>
      </Box>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '4px 8px' }}>
        <ChoiceChips
          values={measurementPeriods}
          selected={period}
          labelOf={(one) => translate.get(`workout.progress.${one}`)}
          onSelected={cubit.selectPeriod}
        />
      </Box>
      <ProgressDates from={from} to={to} onPick={pickDay} />
      <div>{content()}</div>
    </Stack>
  )
}

function Progress({ field, progress }: { field: MeasurementField; progress: MeasurementProgress }) {
  const translate = useTranslate()
  const { points, first, last, bucketDays, change, percentChange } = progress
  const { language } = translate
  const write = (value: number) => formatNumber(Math.round(value * 100) / 100, language, { grouped: true })
  const writeWithUnit = (value: number) => writeMeasured(field, write(value), translate)
  const writeDate = (date: Date) => toCalendarDate(date, language)
  const signed = (value: number | null, text: (value: number) => string) =>
    // The left-to-right mark keeps the sign in front of the number, even in right-to-left texts.
    value === null ? '—' : `${value > 0 ? '\u200e+' : ''}${text(value)}`
  const pointed = (point: MeasurementPoint | null) => (point ? writeWithUnit(point.value) : '—')
  return (
    <Stack spacing="12px">
      <AppFormCard>
        <LineChart points={points} writeValue={writeWithUnit} writeLevel={write} writeDate={writeDate} />
      </AppFormCard>
      {bucketDays > 1 && (
        <Typography variant="bodySmall">
          {translate.get('workout.progress.aggregation', { n: bucketDays })}
        </Typography>
      )}
      <Box sx={{ display: 'grid', gap: '8px', gridTemplateColumns: 'repeat(auto-fit, minmax(9.5rem, 1fr))' }}>
        <Summary kind="first" value={pointed(first)} date={first && writeDate(first.date)} />
        <Summary kind="last" value={pointed(last)} date={last && writeDate(last.date)} />
        <Summary kind="change" value={signed(change, writeWithUnit)} isChange />
        <Summary
          kind="percent"
          value={signed(percentChange, (value) => translate.get('label.percent', { n: write(value) }))}
          isChange
        />
      </Box>
      {change === null && (
        <Typography variant="bodySmall">{translate.get('workout.progress.single_point')}</Typography>
      )}
    </Stack>
  )
}

interface SummaryProps {
  kind: 'first' | 'last' | 'change' | 'percent'
  value: string
  date?: string | null
  isChange?: boolean
}

function Summary({ kind, value, date, isChange = false }: SummaryProps) {
  const translate = useTranslate()
  const [background, color]: [ColorRole, ColorRole] = isChange
    ? ['tertiaryContainer', 'onTertiaryContainer']
    : ['secondaryContainer', 'onSecondaryContainer']
  return (
    <Box>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '4px 8px' }}>
        <Typography variant="bodySmall">{translate.get(`workout.progress.${kind}`)}</Typography>
        <WorkoutTag
          text={value}
          sx={({ roles }) => ({ backgroundColor: roles[background], color: roles[color] })}
        />
      </Box>
      {date && <Typography variant="labelSmall">{date}</Typography>}
    </Box>
  )
}
