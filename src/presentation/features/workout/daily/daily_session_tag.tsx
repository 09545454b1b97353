import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import PlayCircleOutlineRounded from '@mui/icons-material/PlayCircleOutlineRounded'
import RadioButtonUncheckedRounded from '@mui/icons-material/RadioButtonUncheckedRounded'
import SkipNextRounded from '@mui/icons-material/SkipNextRounded'
import TimelapseRounded from '@mui/icons-material/TimelapseRounded'
import type { SvgIcon } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { ColorRole } from '@/core/theme/color_roles'
import type { MemberDailySession } from '@/domain/workout/dashboards/dashboard_statistics'
import { WorkoutTag } from '../shared/workout_tag'

type Look = readonly [icon: typeof SvgIcon, background: ColorRole, color: ColorRole]

const looks: Readonly<Record<MemberDailySession['status'], Look>> = {
  NotStarted: [RadioButtonUncheckedRounded, 'surfaceContainerHighest', 'onSurfaceVariant'],
  InProgress: [PlayCircleOutlineRounded, 'primaryContainer', 'onPrimaryContainer'],
  Skipped: [SkipNextRounded, 'secondaryContainer', 'onSecondaryContainer'],
  Incomplete: [TimelapseRounded, 'secondaryContainer', 'onSecondaryContainer'],
  Completed: [CheckCircleRounded, 'tertiaryContainer', 'onTertiaryContainer'],
}

/** The status of a session on a day, such as "Completed". */
export function DailySessionTag({ status }: Pick<MemberDailySession, 'status'>) {
  const translate = useTranslate()
  const [icon, background, color] = looks[status]
  return (
    <WorkoutTag
      icon={icon}
      text={translate.get(`workout.dashboard.status.${status}`)}
      maxWidth={null}
      sx={({ roles }) => ({ backgroundColor: roles[background], color: roles[color] })}
    />
  )
}
