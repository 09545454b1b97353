import AssignmentOutlined from '@mui/icons-material/AssignmentOutlined'
import FilterAltOffOutlined from '@mui/icons-material/FilterAltOffOutlined'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { Box, Chip, Stack } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import {
  type StatusGroup,
  statusGroups,
  type WorkoutAssignment,
} from '@/domain/workout/assignments/workout_assignment'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppSegmentedSwitch } from '@/presentation/shared/forms/app_segmented_switch'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { assignmentStatusLabels } from '../shared/assignment_status_label'
import { WorkoutPageSkeleton } from '../shared/workout_skeletons'
import { CoachedAssignmentCard } from './coached_assignment_card'
import type { CoachedAssignmentsCubit } from './coached_assignments_cubit'

interface CoachedAssignmentsProps {
  createList: () => CoachedAssignmentsCubit
  /** Builds the top of the list. `athleteId`: the only athlete in the list, or null for all. `choose` changes it. */
  top: (athleteId: string | null, choose: (athleteId: string | null) => void) => ReactNode
  /** The page already shows the athlete, so the cards need not. */
  isOfOneAthlete?: boolean
  /** Has to be stable between renderings, because the cards are memoized. */
  onOpen: (assignment: WorkoutAssignment) => void
}

const groups: readonly StatusGroup[] = ['current', 'past']

/** The programs that a coach has assigned, with filters for their status. Fills the page. */
export function CoachedAssignments({
  createList,
  top,
  isOfOneAthlete = false,
  onOpen,
}: CoachedAssignmentsProps) {
  const translate = useTranslate()
  const list = useOwned(createList)
  const query = useCubitState(list, (state) => state.query)
  const { group, status, athleteId } = query
  useLoadInFront(list.load)

  const header = (
    <Stack spacing="12px" sx={{ paddingBottom: '4px' }}>
      {top(athleteId, (chosen) => void list.ask({ ...query, athleteId: chosen }))}
      <AppSegmentedSwitch
        values={groups}
        selected={group}
        labelOf={(value) =>
          translate.get(value === 'current' ? 'workout.member.active' : 'workout.member.history')
        }
        onChanged={(value) => value !== group && void list.ask({ ...query, group: value, status: null })}
      />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
        {[null, ...statusGroups[group]].map((value) => (
          <Chip
            key={value}
            label={translate.get(value ? assignmentStatusLabels[value] : 'workout.filter.all')}
            color={value === status ? 'primary' : 'default'}
            aria-pressed={value === status}
            onClick={() => (value === status ? list.load() : list.ask({ ...query, status: value }))}
          />
        ))}
      </Box>
    </Stack>
  )
  return (
    <PagedList
      list={list}
      keyOf={({ id }) => id}
      skeleton={<WorkoutPageSkeleton cards={4} margin={0} />}
      header={header}
      empty={
        status ? (
          <AppFeedback
            icon={group === 'past' ? HistoryRounded : AssignmentOutlined}
            title={translate.get('workout.management.filtered_empty')}
            message={translate.get('workout.management.filtered_empty_hint')}
            action={() => void list.ask({ ...query, status: null })}
            actionLabel={translate.get('workout.filter.all')}
            actionIcon={FilterAltOffOutlined}
          />
        ) : group === 'past' ? (
          <AppFeedback
            icon={HistoryRounded}
            title={translate.get('workout.member.history_empty')}
            message={translate.get('workout.management.history_empty_hint')}
          />
        ) : (
          <AppFeedback
            icon={AssignmentOutlined}
            title={translate.get('workout.management.no_assignments')}
            message={translate.get('workout.management.no_assignments_hint')}
          />
        )
      }
    >
      {(assignment) => (
        <CoachedAssignmentCard
          assignment={assignment}
          showAthlete={!isOfOneAthlete && athleteId === null}
          onOpen={onOpen}
        />
      )}
    </PagedList>
  )
}
