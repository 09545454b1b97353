import PersonSearchOutlined from '@mui/icons-material/PersonSearchOutlined'
import { Box } from '@mui/material'
import { type ReactNode, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { SearchField } from '@/presentation/shared/forms/search_field'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { WorkoutSectionSkeleton } from '../shared/workout_skeletons'

interface AthleteSearchProps {
  title: 'workout.assign.athlete' | 'workout.mentor.athletes'
  categoryId: string
  /** The `query` of the list is a part of the athlete's name. */
  list: PagedCubit<WorkoutAthlete, string>
  autoFocus?: boolean
  /** How many placeholders are shown until the list has loaded. */
  placeholders: number
  children: (athlete: WorkoutAthlete) => ReactNode
}

/** In milliseconds: how long after the last letter the search begins. */
const typingPause = 700

/** A page with a coach's athletes in a sport, and a search by name. */
export function AthleteSearch({
  title,
  categoryId,
  list,
  autoFocus,
  placeholders,
  children,
}: AthleteSearchProps) {
  const translate = useTranslate()
  const [name, setName] = useState('')
  const search = (text: string) => {
    setName(text)
    void list.ask(text, { after: text.trim() ? typingPause : 0 })
  }
  return (
    <ProfileRefreshScope categoryId={categoryId} showWorkspaceNames>
      <AppScaffold title={translate.get(title)} fixed>
        <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
          <Box sx={{ width: '100%', maxWidth: 632, marginInline: 'auto', padding: '16px 16px 0' }}>
            <SearchField
              autoFocus={autoFocus}
              hint={translate.get('workout.athletes.search')}
              value={name}
              onChanged={search}
            />
          </Box>
          <Box sx={{ flex: 1, minHeight: 0 }}>
            <PagedList
              list={list}
              keyOf={({ athleteId }) => athleteId}
              skeleton={<WorkoutSectionSkeleton cards={placeholders} />}
              empty={
                <AppFeedback icon={PersonSearchOutlined} title={translate.get('workout.athletes.empty')} />
              }
            >
              {children}
            </PagedList>
          </Box>
        </Box>
      </AppScaffold>
    </ProfileRefreshScope>
  )
}
