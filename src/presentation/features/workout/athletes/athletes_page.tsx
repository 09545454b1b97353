import AssignmentIndOutlined from '@mui/icons-material/AssignmentIndOutlined'
import { Box, IconButton } from '@mui/material'
import { memo } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { useOwned } from '@/platform/state_holders/hooks'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { PersonRow } from '../shared/person_row'
import { AthleteSearch } from './athlete_search'

interface AthletesPageProps {
  categoryId: string
  /** The `query` of the list is a part of the athlete's name. */
  createList: () => PagedCubit<WorkoutAthlete, string>
  /** This callback and `onAssign` have to be stable between renderings, because the cards are memoized. */
  onOpen: (athlete: WorkoutAthlete) => void
  onAssign: (athlete: WorkoutAthlete) => void
}

/** The athletes whom a coach supervises in a sport. */
export function AthletesPage({ categoryId, createList, onOpen, onAssign }: AthletesPageProps) {
  const list = useOwned(createList)
  useLoadInFront(list.load)
  return (
    <AthleteSearch title="workout.mentor.athletes" categoryId={categoryId} list={list} placeholders={6}>
      {(athlete) => <AthleteCard athlete={athlete} onOpen={onOpen} onAssign={onAssign} />}
    </AthleteSearch>
  )
}

interface AthleteCardProps extends Pick<AthletesPageProps, 'onOpen' | 'onAssign'> {
  athlete: WorkoutAthlete
}

const AthleteCard = memo(function AthleteCard({ athlete, onOpen, onAssign }: AthleteCardProps) {
  const translate = useTranslate()
  const { athleteId, startedAt, securityFullName } = athlete
  const date = startedAt ? toCalendarDate(startedAt, translate.language) : '—'
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        padding: '4px 8px 4px 4px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <PersonRow
          userId={athleteId}
          showWorkspace
          fullName={securityFullName}
          subtitle={translate.get('workout.athletes.active_since', { date })}
          onOpen={() => onOpen(athlete)}
        />
      </Box>
      <IconButton
        aria-label={translate.get('workout.management.assign')}
        color="primary"
        onClick={() => onAssign(athlete)}
      >
        <AssignmentIndOutlined />
      </IconButton>
    </Box>
  )
})
