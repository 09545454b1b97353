import type { State } from '../../frame/state.ts'
import { type Plan, type Target, targetsOf } from './calendar.ts'
import { type Run, runsOf } from './run.ts'

type Report = Pick<
  Run,
  'id' | 'recordedByUserId' | 'completedStages' | 'totalStages' | 'startedAtUtc' | 'completedAtUtc' | 'notes'
>

/** How much of an assigned program the athlete has trained. */
export interface Progress {
  runs: Run[]
  targets: Target[] | null
  /** The planned trainings that nobody has done yet. */
  open: Target[]
  isReached: boolean
}

interface AssignedPlan extends Plan {
  id: string
}

export function progressOf(state: State, assignment: AssignedPlan): Progress {
  const runs = runsOf(state, assignment.id)
  const targets = targetsOf(assignment)
  const isDone = ({ sessionId, ordinal }: Target) =>
    runs.some((run) => run.assignedWorkoutSessionId === sessionId && run.targetOrdinal === ordinal)
  const open = targets?.filter((target) => !isDone(target)) ?? []
  return { runs, targets, open, isReached: targets !== null && open.length === 0 }
}

/** Returns which planned training the next run of a session fulfils. It is an extra run if none is left. */
export function nextRun({ runs, targets }: Progress, sessionId: string) {
  const executionOrdinal = runs.filter((run) => run.assignedWorkoutSessionId === sessionId).length + 1
  const target = targets?.find((one) => one.sessionId === sessionId && one.ordinal === executionOrdinal)
  return {
    executionOrdinal,
    scheduledDate: target?.date ?? null,
    targetOrdinal: target?.ordinal ?? null,
    isExtra: targets !== null && target === undefined,
  }
}

/** Turns a report into the next run of its session. */
export function runOf(
  state: State,
  assignment: AssignedPlan,
  sessionId: string,
  { id, recordedByUserId, ...report }: Report,
): Run {
  return {
    id,
    assignmentId: assignment.id,
    assignedWorkoutSessionId: sessionId,
    status: report.completedStages === report.totalStages ? 'Completed' : 'Incomplete',
    recordedByUserId,
    ...report,
    ...nextRun(progressOf(state, assignment), sessionId),
  }
}
