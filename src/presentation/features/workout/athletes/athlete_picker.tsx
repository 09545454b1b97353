import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { useEffect } from 'react'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { useClose } from '@/platform/navigation/navigator_view'
import { useOwned } from '@/platform/state_holders/hooks'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PersonRow } from '../shared/person_row'
import { AthleteSearch } from './athlete_search'

interface AthletePickerProps {
  categoryId: string
  /** The `query` of the list is a part of the athlete's name. */
  createList: () => PagedCubit<WorkoutAthlete, string>
}

/** A page on which a coach chooses one of their athletes. Closes with the athlete. */
export function AthletePicker({ categoryId, createList }: AthletePickerProps) {
  const close = useClose<WorkoutAthlete>()
  const list = useOwned(createList)
  useEffect(() => void list.load(), [list])
  return (
    <AthleteSearch
      title="workout.assign.athlete"
      categoryId={categoryId}
      list={list}
      autoFocus
      placeholders={4}
    >
      {(athlete) => (
        <PersonRow
          userId={athlete.athleteId}
          showWorkspace
          fullName={athlete.securityFullName}
          trailing={<ChevronRightRounded sx={mirroredIcon} />}
          onOpen={() => close(athlete)}
        />
      )}
    </AthleteSearch>
  )
}
