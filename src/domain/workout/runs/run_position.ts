import { canVisit, type ExecutionPlan, type ExecutionStage, type Rest, restAfter } from './execution_plan'

/**
 * Where an athlete stands in a run, beside the number of finished stages. All functions are pure: they take the
 * moment in milliseconds of the secure time, and answer the same object when nothing has changed, so whoever keeps
 * the position stores a new object only. What does not fit the present phase is ignored.
 */
export interface RunPosition {
  /** The last group that the athlete has begun after its preparation. */
  readonly begunGroup: string | null
  /** A finished stage that is looked at again; null follows the current one. */
  readonly reviewed: number | null
  readonly rest: RunningRest | null
  /** Rests that follow the running one without a gap. */
  readonly nextRests: readonly Rest[]
  readonly pausedAt: number | null
}

/** A deadline needs no ticking: it holds while the application sleeps or is closed. */
export interface RunningRest extends Rest {
  readonly until: number
}

export interface RunProgress {
  readonly plan: ExecutionPlan
  readonly completed: number
}

/**
 * What the athlete may do: go on after a pause; wait or skip the rest; finish the run; go back to the current stage;
 * begin the next group; confirm the current stage.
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

/** The current stage lies in a group that has not been begun. */
export function awaitsGroup({ begunGroup }: RunPosition, { plan, completed }: RunProgress): boolean {
  const group = plan.stages[completed]?.step.group
  return group !== undefined && group.first === completed && group.key !== begunGroup
}

/** The stage on screen; after the last one has been finished, that one. */
export function focusedStage(
  { reviewed }: RunPosition,
  { plan, completed }: RunProgress,
): ExecutionStage | null {
  return plan.stages[reviewed ?? completed] ?? plan.stages.at(-1) ?? null
}

/** Whole seconds, rounded up. Never more than the rest is long, whatever has happened to the clock. */
export function restSecondsLeft({ rest, pausedAt }: RunPosition, now: number): number {
  if (!rest) return 0
  const left = Math.ceil((rest.until - (pausedAt ?? now)) / 1000)
  return Math.min(Math.max(left, 0), rest.seconds)
}

/** Goes on to the next rest, or to none, when the running one is over. Ask each second, and on return. */
export function atTime(position: RunPosition, now: number): RunPosition {
  const { rest, nextRests, pausedAt } = position
  if (!rest || pausedAt !== null) return position
  if (rest.until <= now) return atTime(withRests(position, nextRests, rest.until), now)
  // The clock was set back: the rest begins again, and does not last for years.
  const latest = now + rest.seconds * 1000
  return rest.until > latest ? { ...position, rest: { ...rest, until: latest } } : position
}

/** Ends the preparation of the group that comes next. */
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

/** After a stage was confirmed; `progress` already counts it. */
export function withStageDone(
  position: RunPosition,
  { plan, completed }: RunProgress,
  now: number,
): RunPosition {
  const rest = completed < plan.stages.length ? restAfter(plan, completed - 1) : null
  return withRests({ ...position, reviewed: null }, rest ? [rest] : [], now)
}

/** Ten seconds more, also while paused. */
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

/** Pauses, or goes on with as much rest as was left. */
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
