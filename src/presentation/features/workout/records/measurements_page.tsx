import AddRounded from '@mui/icons-material/AddRounded'
import HelpOutlineRounded from '@mui/icons-material/HelpOutlineRounded'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import PersonSearchOutlined from '@mui/icons-material/PersonSearchOutlined'
import { Box, Button, Divider, IconButton, Stack, Typography } from '@mui/material'
import { type ReactNode, useEffect, useState } from 'react'
import { toldAs } from '@/core/errors/failure'
import { toCalendarDate } from '@/core/formats/format_date'
import type { Language } from '@/core/texts/language'
import { useTranslate } from '@/core/texts/translate'
import type { BodyMeasurement, MeasurementOwner } from '@/domain/workout/records/body_measurement'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { AthleteField } from '../athletes/athlete_field'
import type { MeasurementMediaProps } from '../media/measurement_media'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'
import { askForMeasurements } from './measurement_form'
import { showMeasurementGuide } from './measurement_guide'
import { MeasurementTile } from './measurement_tile'
import type { MeasurementsCubit } from './measurements_cubit'
import type { ProgressCubit } from './progress_cubit'
import { ProgressView } from './progress_view'

interface MeasurementsPageProps {
  categoryId: string
  createList: () => MeasurementsCubit
  /** `athleteId` is null for the user's own measurements. The calendar depends on the language. */
  createProgress: (athleteId: string | null, language: Language) => ProgressCubit
  /** The last day that a measurement can have. */
  today: () => Date
  buildMedia: (owner: MeasurementOwner, on: Pick<MeasurementMediaProps, 'onCount' | 'onBusy'>) => ReactNode
  /** Only for coaches: lets them choose an athlete, and returns the id, or undefined if they cancel. */
  pickAthlete?: () => Promise<string | undefined>
}

/** The body measurements of the user, or of an athlete whom a coach chooses, and how they have changed. */
export function MeasurementsPage({
  categoryId,
  createList,
  createProgress,
  today,
  buildMedia,
  pickAthlete,
}: MeasurementsPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const list = useOwned(createList)
  const athleteId = useCubitState(list, ({ query }) => query)
  const isCoach = pickAthlete !== undefined
  const hasSubject = !isCoach || athleteId !== null
  const [view, setView] = useState<'history' | 'progress'>('history')
  const [openIds, setOpenIds] = useState<ReadonlySet<string>>(new Set())
  const [revision, setRevision] = useState(0)
  useEffect(() => {
    if (!isCoach) void list.load()
  }, [list, isCoach])

  const renew = () => setRevision((before) => before + 1)
  const toggle = (id: string) =>
    setOpenIds((open) => new Set(open.has(id) ? [...open].filter((one) => one !== id) : [...open, id]))
  const pick = async () => {
    const chosen = await pickAthlete?.()
    if (chosen && chosen !== athleteId) await list.ask(chosen)
  }
  const add = async () => {
    const id = await askForMeasurements(navigator, today(), list.add)
    if (id === undefined) return
    renew()
    setOpenIds((open) => new Set(open).add(id))
  }
  const remove = async (measurement: BodyMeasurement) => {
    const date = toCalendarDate(measurement.date, translate.language)
    const isSure = await ConfirmationDialog.show(navigator, {
      title: 'workout.measurements.delete',
      message: () => translate.get('workout.measurements.delete_confirm', { date }),
      confirm: 'label.delete',
      isDestructive: true,
    })
    if (!isSure) return
    const deleted = await list.delete(measurement)
    if (deleted.ok) renew()
    else {
      const message = toldAs(deleted.failure, 'workout.measurements.delete_failed')
      SnackBarHelper.show(translate.get(message), { type: 'error' })
    }
  }

  const content = () => {
    if (!hasSubject) {
      return (
        <AppFeedback icon={PersonSearchOutlined} title={translate.get('workout.records.choose_athlete')} />
      )
    }
    if (view === 'progress') {
      return (
        <PullToRefresh onRefresh={async () => renew()}>
          <Box sx={{ height: '100%', overflow: 'auto' }}>
            <Box sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
              <ProgressView
                key={athleteId}
                createCubit={(language) => createProgress(athleteId, language)}
                today={today()}
                revision={revision}
              />
            </Box>
          </Box>
        </PullToRefresh>
      )
    }
    return (
      <PagedList
        list={list}
        keyOf={({ id }) => id}
        // Open tiles stay mounted, because their uploads would pause otherwise.
        isKept={({ id }) => openIds.has(id)}
        skeleton={<WorkoutSectionSkeleton cards={4} />}
        empty={<AppFeedback icon={HistoryRounded} title={translate.get('workout.records.no_measurements')} />}
      >
        {(measurement) => (
          <MeasurementTile
            measurement={measurement}
            isOpen={openIds.has(measurement.id)}
            onToggle={() => toggle(measurement.id)}
            onDelete={() => remove(measurement)}
            buildMedia={(onBusy) =>
              buildMedia(list.ownerOf(measurement), {
                onBusy,
                onCount: (attachmentCount) =>
                  list.change(measurement.id, (now) => ({ ...now, attachmentCount })),
              })
            }
          />
        )}
      </PagedList>
    )
  }
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold title={translate.get('workout.measurements.title')} fixed>
        <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
          {/* With large letters, this part scrolls by itself, so that there is enough space for the measurements. */}
          <Box sx={{ flexShrink: 0, maxHeight: '50%', overflow: 'auto' }}>
            <Stack spacing="12px" sx={{ maxWidth: 632, marginInline: 'auto', padding: '12px 16px' }}>
              {isCoach && <AthleteField athleteId={athleteId} onPick={pick} />}
              <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
                <Button
                  variant="filled"
                  startIcon={<AddRounded />}
                  disabled={!hasSubject}
                  onClick={add}
                  sx={{ flex: 1 }}
                >
                  {translate.get('workout.measurements.add')}
                </Button>
                <IconButton
                  aria-label={translate.get('workout.measurements.guide_title')}
                  onClick={() => showMeasurementGuide(navigator)}
                >
                  <HelpOutlineRounded />
                </IconButton>
              </Box>
              <Typography variant="bodySmall" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
                {translate.get('workout.records.measurements_hint')}
              </Typography>
              <AppSegmentedSwitch
                values={['history', 'progress'] as const}
                selected={view}
                labelOf={(value) =>
                  translate.get(value === 'history' ? 'workout.member.history' : 'workout.progress.title')
                }
                onChanged={setView}
                enabled={hasSubject}
              />
            </Stack>
          </Box>
          <Divider />
          <Box sx={{ flex: 1, minHeight: 0 }}>{content()}</Box>
        </Box>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}
