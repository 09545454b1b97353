import { useTranslate } from '@/core/texts/translate'
import { focusedStage, type RunPhase } from '@/domain/workout/runs/run_position'
import { Spoken } from '@/presentation/shared/layout/spoken'
import { describePrescription } from '../shared/describe_prescription'
import { outcomeText } from './finished_run'
import { isOver, type WorkoutRunState } from './workout_run_cubit'

/** Makes screen readers announce each new step, even if it comes by itself when a rest is over. */
export function SpokenStep({ state: { run, plan, position, phase } }: { state: WorkoutRunState }) {
  const translate = useTranslate()
  const completed = run?.completedStages ?? 0
  const stage = plan && focusedStage(position, { plan, completed })
  const movement =
    stage &&
    [
      stage.row.movementName,
      ...describePrescription(translate, { ...stage.row, notes: null }, { load: stage.load }),
    ].join('. ')
  const words: Record<RunPhase, string | null> = {
    paused: translate.get('workout.guided.paused'),
    resting: position.rest && translate.get(position.rest.label),
    done: translate.get('workout.guided.all_done'),
    reviewing: movement,
    preparing: translate.get('workout.execution.prepare_group'),
    ready: movement,
  }
  const outcome = run && isOver(run) && translate.get(outcomeText(run))
  return (
    <Spoken news={`${phase} ${completed}`}>
      {outcome || (run?.status === 'inProgress' && words[phase])}
    </Spoken>
  )
}
