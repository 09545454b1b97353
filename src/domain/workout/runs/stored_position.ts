/*
 * Converts a run's position to JSON text and back. A rest is written both as remaining seconds
 * and, unless it is paused, as an absolute deadline. Reading uses the deadline for a running rest,
 * which therefore goes on counting while the text is stored, and the remaining seconds for a
 * paused one. Fields that contradict each other make the whole text unusable.
 */
import { FormatException } from '@/core/exceptions/format_exception'
import { dateTime, integer, isTrue, list, object, orNull, parseJson, text } from '@/core/json/json_reader'
import { type Rest, restLabels } from './execution_plan'
import {
  atTime,
  awaitsGroup,
  focusedStage,
  type RunPosition,
  type RunProgress,
  restSecondsLeft,
} from './run_position'

/** Returns the position as the text that is stored with the run. */
export function storePosition(position: RunPosition, progress: RunProgress, now: number): string {
  const { begunGroup, rest, nextRests, pausedAt } = position
  const isPaused = pausedAt !== null
  return JSON.stringify({
    startedGroup: begunGroup,
    focusedRow: focusedStage(position, progress)?.id ?? null,
    awaitingStep: awaitsGroup(position, progress),
    paused: isPaused,
    remaining: restSecondsLeft(position, now),
    restTotal: rest?.seconds ?? 0,
    restUntil: rest && !isPaused ? new Date(rest.until).toISOString() : null,
    restLabel: labelOf(rest?.label),
    rests: nextRests.map(({ seconds, label }) => [seconds, label]),
  })
}

/** Returns null if the text cannot be used. The athlete then continues at the current stage, without a rest. */
export function readStoredPosition(
  stored: string,
  { plan, completed }: RunProgress,
  now: number,
): RunPosition | null {
  const position = parseJson(
    stored,
    orNull(
      object<RunPosition>((field) => {
        const isPaused = field('paused', isTrue)
        const remaining = field('remaining', integer, 0)
        const deadline = isPaused ? null : field('restUntil', dateTime, null)
        const nextRests = field('rests', list(readRest), []).filter(({ seconds }) => seconds >= 1)
        const hasRest = remaining >= 1 || nextRests.length > 0
        if (remaining < 0) throw new FormatException('Negative remaining rest')
        // Without its deadline, nobody can tell how much of a running rest has passed since it was
        // stored.
        if (!isPaused && !deadline && hasRest)
          throw new FormatException('Rest deadline is missing or invalid')
        const seconds = field('restTotal', integer, remaining)
        const label = labelOf(field('restLabel', text, ''))
        // A paused rest is counted from now: with 30 seconds remaining, it ends at `now` + 30,000,
        // and `pausedAt` is set to the same `now`.
        const until = deadline?.getTime() ?? now + remaining * 1000
        // Only completed stages can be reviewed: with 3 completed, index 2 is kept, but 3 (the
        // current stage) and -1 (an unknown id) become null.
        const reviewed = plan.stages.findIndex(({ id }) => id === field('focusedRow', text, null))
        return {
          begunGroup: field('startedGroup', text, null),
          reviewed: reviewed >= 0 && reviewed < completed ? reviewed : null,
          rest: hasRest || deadline ? { seconds, label, until } : null,
          nextRests,
          pausedAt: isPaused ? now : null,
        }
      }),
    ),
  )
  return position && atTime(position, now)
}

function readRest(value: unknown, name?: string): Rest {
  const [seconds, label] = list((part) => part)(value, name)
  return { seconds: integer(seconds, name), label: labelOf(text(label, name)) }
}

function labelOf(label: string | undefined): Rest['label'] {
  // An absent or unknown label becomes the general one, so it does not make the position unusable.
  return restLabels.find((known) => known === label) ?? 'workout.session.rest'
}
