import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import PersonSearchOutlined from '@mui/icons-material/PersonSearchOutlined'
import SearchRounded from '@mui/icons-material/SearchRounded'
import { Box } from '@mui/material'
import { useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { useOwned } from '@/platform/bloc/hooks'
import { useClose } from '@/platform/navigation/navigator_view'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { PersonRow } from '../shared/person_row'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'

interface AthletePickerProps {
  categoryId: string
  /** Its question is a part of a name. */
  createList: () => PagedCubit<WorkoutAthlete, string>
}

/** In milliseconds, from the last letter on. */
const typingPause = 700

/** A page that answers one of a coach's athletes. */
export function AthletePicker({ categoryId, createList }: AthletePickerProps) {
  const translate = useTranslate()
  const close = useClose<WorkoutAthlete>()
  const list = useOwned(createList)
  const [name, setName] = useState('')
  useEffect(() => void list.load(), [list])
  const search = (text: string) => {
    setName(text)
    void list.ask(text, { after: typingPause })
  }
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold title={translate.get('workout.assign.athlete')} fixed>
        <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
          <Box sx={{ width: '100%', maxWidth: 632, marginInline: 'auto', padding: '16px 16px 0' }}>
            <AppTextField
              autoFocus
              hint={translate.get('workout.athletes.search')}
              leadingIcon={SearchRounded}
              value={name}
              onChanged={search}
            />
          </Box>
          <Box sx={{ flex: 1, minHeight: 0 }}>
            <PagedList
              list={list}
              keyOf={({ athleteId }) => athleteId}
              skeleton={<WorkoutSectionSkeleton cards={4} />}
              empty={
                <AppFeedback icon={PersonSearchOutlined} title={translate.get('workout.athletes.empty')} />
              }
            >
              {(athlete) => (
                <PersonRow
                  userId={athlete.athleteId}
                  showWorkspace
                  trailing={<ChevronRightRounded sx={mirroredIcon} />}
                  onOpen={() => close(athlete)}
                />
              )}
            </PagedList>
          </Box>
        </Box>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}
