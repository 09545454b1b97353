import type { SvgIcon } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import type { RunPhase } from '@/domain/workout/runs/run_position'
import { useCubitState } from '@/platform/state_holders/hooks'
import { RunActions } from './run_actions'
import type { WorkoutRunCubit } from './workout_run_cubit'

interface NextStepProps {
  cubit: WorkoutRunCubit
  /** What the button says and does when all stages are done. */
  last: [label: TextKey, act: () => void]
  icon?: typeof SvgIcon
  /** Adds a button that finishes the session early. */
  onFinish?: () => void
}

/** A button for the one action with which the athlete can continue now. */
export function NextStep({ cubit, last, icon, onFinish }: NextStepProps) {
  const { run, phase, isBusy } = useCubitState(cubit)
  const completed = run?.completedStages ?? 0
  const steps: Record<RunPhase, [label: TextKey, act: () => void]> = {
    paused: ['workout.assignment.resume', cubit.togglePause],
    resting: ['workout.guided.skip_rest', cubit.skipRest],
    done: last,
    reviewing: ['workout.execution.continue', () => cubit.look(completed)],
    preparing: ['workout.execution.start_group', cubit.beginGroup],
    ready: ['workout.guided.done', () => cubit.confirm(completed)],
  }
  const [label, act] = steps[phase]
  return (
    <RunActions
      label={label}
      icon={icon}
      step={`${phase} ${completed}`}
      onAction={act}
      onFinish={onFinish}
      isBusy={isBusy}
    />
  )
}
