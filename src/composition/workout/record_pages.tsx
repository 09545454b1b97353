import { MeasurementUploads } from '@/application/workout/records/measurement_uploads'
import { forAccount } from '@/core/context/account_context'
import { calendarDay, utcDay } from '@/core/json/calendar_day'
import { BodyMeasurementRepository } from '@/domain/workout/records/body_measurement_repository'
import { OneRepMaxRepository } from '@/domain/workout/records/one_rep_max'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { deviceTime } from '@/platform/calendar/device_time'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { MeasurementsCubit } from '@/presentation/features/workout/records/measurements_cubit'
import { MeasurementsPage } from '@/presentation/features/workout/records/measurements_page'
import { ProgressCubit } from '@/presentation/features/workout/records/progress_cubit'
import { StrengthCubit } from '@/presentation/features/workout/records/strength_cubit'
import { StrengthPage } from '@/presentation/features/workout/records/strength_page'
import { calendarSystemOf } from '@/presentation/shared/pickers/calendar_system'
import { buildMeasurementMedia } from './measurement_media'
import { pickAthlete } from './pick_athlete'

interface InWorkspace {
  accountId: string
  workspace: UserWorkspace
}

/** Lets coaches choose the athlete whose records they want to see. Undefined for athletes, who see their own. */
function athletePicker(get: Lookup, of: InWorkspace) {
  if (of.workspace.role !== 'mentor') return undefined
  const { accountId, workspace } = of
  return () => pickAthlete(get, { accountId, categoryId: workspace.categoryId })
}

export function buildStrength(get: Lookup, of: InWorkspace) {
  const { accountId, workspace } = of
  const { categoryId } = workspace
  return (
    <StrengthPage
      categoryId={categoryId}
      pickAthlete={athletePicker(get, of)}
      createCubit={() =>
        new StrengthCubit({
          categoryId,
          isCoach: workspace.role === 'mentor',
          records: forAccount(accountId, get(OneRepMaxRepository)),
          now: deviceTime,
        })
      }
    />
  )
}

/** The present day in UTC, because the service accepts no measurements from after that day. */
const today = () => calendarDay(utcDay(deviceTime()))

export function buildMeasurements(get: Lookup, of: InWorkspace) {
  const { accountId, workspace } = of
  const { categoryId } = workspace
  const measurements = forAccount(accountId, get(BodyMeasurementRepository))
  return (
    <MeasurementsPage
      categoryId={categoryId}
      today={today}
      pickAthlete={athletePicker(get, of)}
      createList={() =>
        new MeasurementsCubit({ accountId, categoryId, measurements, uploads: get(MeasurementUploads) })
      }
      createProgress={(athleteId, language) =>
        new ProgressCubit({
          scope: { categoryId, athleteId },
          measurements,
          calendar: calendarSystemOf(language),
          today,
        })
      }
      buildMedia={(owner, on) => buildMeasurementMedia(get, { accountId, owner, ...on })}
    />
  )
}
