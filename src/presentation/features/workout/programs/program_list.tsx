import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import SearchOffRounded from '@mui/icons-material/SearchOffRounded'
import { Box, Stack } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { useCubitState } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { SearchField } from '@/presentation/shared/forms/search_field'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { WorkoutPageSkeleton } from '../shared/workout_skeletons'
import { ProgramCard } from './program_card'
import type { ProgramLibrary } from './program_library'

interface ProgramListProps {
  library: ProgramLibrary
  /** The ids of programs that cannot be opened, because something is being done with them. */
  busyIds?: readonly string[]
  /** Shown above the search field. */
  top?: ReactNode
  /** Scrolls with the programs, above them. */
  header?: ReactNode
  emptyTitle: TextKey
  onOpen: (program: WorkoutProgram) => void
  trailing: (program: WorkoutProgram) => ReactNode
}

/** In milliseconds: how long after the last letter the search begins. */
const typingPause = 700

/** A coach's programs, with a search by name. Fills the page. */
export function ProgramList({
  library,
  busyIds = [],
  top,
  header,
  emptyTitle,
  onOpen,
  trailing,
}: ProgramListProps) {
  const translate = useTranslate()
  const isArchived = useCubitState(library, ({ query }) => query.isArchived)
  const [name, setName] = useState('')
  useLoadInFront(library.load)
  const search = (text: string) => {
    setName(text)
    void library.ask({ name: text.trim(), isArchived }, { after: text.trim() ? typingPause : 0 })
  }
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <Stack
        spacing="12px"
        sx={{ width: '100%', maxWidth: 632, marginInline: 'auto', padding: '16px 16px 0' }}
      >
        {top}
        <SearchField hint={translate.get('workout.program.search_hint')} value={name} onChanged={search} />
      </Stack>
      <Box sx={{ flex: 1, minHeight: 0 }}>
        <PagedList
          list={library}
          keyOf={({ id }) => id}
          header={header}
          skeleton={<WorkoutPageSkeleton cards={4} margin={0} />}
          empty={
            name.trim() ? (
              <AppFeedback icon={SearchOffRounded} title={translate.get('workout.program.no_results')} />
            ) : (
              <AppFeedback icon={CalendarMonthOutlined} title={translate.get(emptyTitle)} />
            )
          }
        >
          {(program) => (
            <ProgramCard
              program={program}
              enabled={!busyIds.includes(program.id)}
              onOpen={onOpen}
              trailing={trailing}
            />
          )}
        </PagedList>
      </Box>
    </Box>
  )
}
