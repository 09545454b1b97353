import AssignmentIndOutlined from '@mui/icons-material/AssignmentIndOutlined'
import PersonSearchOutlined from '@mui/icons-material/PersonSearchOutlined'
import SearchRounded from '@mui/icons-material/SearchRounded'
import { Box, IconButton } from '@mui/material'
import { memo, useState } from 'react'
import { toCalendarDate } from '@/core/extensions/date_time_helper'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { useOwned } from '@/platform/bloc/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { PersonRow } from '../shared/person_row'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'

interface AthletesPageProps {
  categoryId: string
  /** Its question is a part of a name. */
  createList: () => PagedCubit<WorkoutAthlete, string>
  /** The function stays the same, as the next one does. */
  onOpen: (athlete: WorkoutAthlete) => void
  onAssign: (athlete: WorkoutAthlete) => void
}

/** In milliseconds, from the last letter on. */
const typingPause = 700

/** Whom a coach looks after in a sport. */
export function AthletesPage({ categoryId, createList, onOpen, onAssign }: AthletesPageProps) {
  const translate = useTranslate()
  const list = useOwned(createList)
  const [name, setName] = useState('')
  useLoadInFront(list.load)
  const search = (text: string) => {
    setName(text)
    void list.ask(text, { after: text.trim() ? typingPause : 0 })
  }
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold title={translate.get('workout.mentor.athletes')} fixed>
        <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
          <Box sx={{ width: '100%', maxWidth: 632, marginInline: 'auto', padding: '16px 16px 0' }}>
            <AppTextField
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
              skeleton={<WorkoutSectionSkeleton cards={6} />}
              empty={
                <AppFeedback icon={PersonSearchOutlined} title={translate.get('workout.athletes.empty')} />
              }
            >
              {(athlete) => <AthleteCard athlete={athlete} onOpen={onOpen} onAssign={onAssign} />}
            </PagedList>
          </Box>
        </Box>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}

interface AthleteCardProps extends Pick<AthletesPageProps, 'onOpen' | 'onAssign'> {
  athlete: WorkoutAthlete
}

const AthleteCard = memo(function AthleteCard({ athlete, onOpen, onAssign }: AthleteCardProps) {
  const translate = useTranslate()
  const { athleteId, startedAt } = athlete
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
