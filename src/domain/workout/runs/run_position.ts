import { canVisit, type ExecutionPlan, type ExecutionStage, type Rest, restAfter } from './execution_plan'

/**
 * The athlete's position in a run, apart from the number of finished stages. All functions are pure: they take the
 * present time in milliseconds (by `SecureTimeService`), and return the same object if nothing has changed, so that
 * only changes are stored. All but `withStageDone` ignore actions that the current phase does not allow.
 */
export interface RunPosition {
  /** The key of the last group that the athlete has begun. Until a group is begun, there is time to prepare for it. */
  readonly begunGroup: string | null
  /** The index of a finished stage that the athlete looks at again; null to show the current one. */
  readonly reviewed: number | null
  readonly rest: RunningRest | null
  /** Rests that begin as soon as the running one ends. */
  readonly nextRests: readonly Rest[]
  readonly pausedAt: number | null
}

/** `until` is the time at which the rest ends: it stays right while the application is suspended or closed. */
export interface RunningRest extends Rest {
  readonly until: number
}

export interface RunProgress {
  readonly plan: ExecutionPlan
  readonly completed: number
}

/**
 * What the athlete can do next, in the order of these phases: resume the run; wait or skip the rest; finish the run;
 * return to the current stage; begin the next group; confirm the current stage.
 */
export type RunPhase = 'paused' | 'resting' | 'done' | 'reviewing' | 'preparing' | 'ready'

export const startPosition: RunPosition = {
  begunGroup: null,
  reviewed: null,
  rest: null,
  nextRests: [],
  pausedAt: null,
}

export function phaseOf(position: RunPosition, progress: RunProgress, now: number): RunPhase {
  if (position.pausedAt !== null) return 'paused'
  if (restSecondsLeft(position, now) > 0) return 'resting'
  if (progress.completed >= progress.plan.stages.length) return 'done'
  if (position.reviewed !== null) return 'reviewing'
  return awaitsGroup(position, progress) ? 'preparing' : 'ready'
}

/** Whether the current stage is the first one of a group that the athlete has not begun. */
export function awaitsGroup({ begunGroup }: RunPosition, { plan, completed }: RunProgress): boolean {
  const group = plan.stages[completed]?.step.group
  return group !== undefined && group.first === completed && group.key !== begunGroup
}

/** The stage on screen. When all stages are finished, the last one stays there. */
export function focusedStage(
  { reviewed }: RunPosition,
  { plan, completed }: RunProgress,
): ExecutionStage | null {
  return plan.stages[reviewed ?? completed] ?? plan.stages.at(-1) ?? null
}

/** In whole seconds, rounded up. Never more than the full length of the rest, even if the clock was set back. */
export function restSecondsLeft({ rest, pausedAt }: RunPosition, now: number): number {
  if (!rest) return 0
  const left = Math.ceil((rest.until - (pausedAt ?? now)) / 1000)
  return Math.min(Math.max(left, 0), rest.seconds)
}

/** If the running rest is over by now, goes on to the next one, or to none. */
export function atTime(position: RunPosition, now: number): RunPosition {
  const { rest, nextRests, pausedAt } = position
  if (!rest || pausedAt !== null) return position
  if (rest.until <= now) return atTime(withRests(position, nextRests, rest.until), now)
  // If the clock was set back, the rest begins again. Otherwise it could last for years.
  const latest = now + rest.seconds * 1000
  return rest.until > latest ? { ...position, rest: { ...rest, until: latest } } : position
}

/** Ends the time to prepare, and begins the next group. */
export function withGroupBegun(position: RunPosition, progress: RunProgress, now: number): RunPosition {
  const isFree = position.pausedAt === null && restSecondsLeft(position, now) === 0
  return isFree && awaitsGroup(position, progress) ? begin(position, progress) : position
}

/** Looks at a finished stage, or returns to the current one. */
export function withStageFocused(
  position: RunPosition,
  { plan, completed }: RunProgress,
  index: number,
  now: number,
): RunPosition {
  const isFree = position.pausedAt === null && restSecondsLeft(position, now) === 0
  if (!isFree || !canVisit(plan, index, completed)) return position
  const reviewed = index === completed ? null : index
  return reviewed === position.reviewed ? position : { ...position, reviewed }
}

/** Starts the rest after a confirmed stage, which `progress` already includes. */
export function withStageDone(
  position: RunPosition,
  { plan, completed }: RunProgress,
  now: number,
): RunPosition {
  const rest = completed < plan.stages.length ? restAfter(plan, completed - 1) : null
  return withRests({ ...position, reviewed: null }, rest ? [rest] : [], now)
}

/** Makes the rest ten seconds longer, even during a pause. */
export function withRestExtended(position: RunPosition, now: number): RunPosition {
  const settled = atTime(position, now)
  const { rest } = settled
  if (!rest) return settled
  return { ...settled, rest: { ...rest, seconds: rest.seconds + 10, until: rest.until + 10_000 } }
}

/** Skipping the rest before a new group also begins that group. */
export function withRestSkipped(position: RunPosition, progress: RunProgress, now: number): RunPosition {
  if (position.pausedAt !== null || !position.rest) return position
  const isResting = restSecondsLeft(position, now) > 0
  const free = withRests(position, [], now)
  return isResting && awaitsGroup(free, progress) ? begin(free, progress) : free
}

/** Pauses the run, or resumes it with as much rest as was left. */
export function withPauseToggled(position: RunPosition, now: number): RunPosition {
  const { rest, pausedAt } = position
  if (pausedAt === null) return { ...atTime(position, now), pausedAt: now }
  const until = rest && rest.until + now - pausedAt
  return { ...position, pausedAt: null, rest: rest && until !== null ? { ...rest, until } : null }
}

function withRests(position: RunPosition, rests: readonly Rest[], from: number): RunPosition {
  const [rest, ...nextRests] = rests
  return { ...position, nextRests, rest: rest ? { ...rest, until: from + rest.seconds * 1000 } : null }
}

function begin(position: RunPosition, { plan, completed }: RunProgress): RunPosition {
  return { ...position, begunGroup: plan.stages[completed]?.step.group.key ?? null }
}
