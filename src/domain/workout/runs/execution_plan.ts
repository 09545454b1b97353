import { type LoadBasis, type ResolvedLoad, resolveLoad } from '../programs/prescription'
import {
  stagesInBlock,
  type WorkoutBlock,
  type WorkoutProgramSession,
  type WorkoutSection,
  type WorkoutSet,
  type WorkoutSetRow,
} from '../programs/program_tree'

/**
 * What an athlete does in a session, in one order: section after section, block after block, round after round, set
 * after set, row after row. It is made once when a run opens. How far the run is stands beside it as the number of
 * finished stages; whatever else a screen asks is arithmetic on the two.
 */
export interface ExecutionPlan {
  readonly stages: readonly ExecutionStage[]
  readonly steps: readonly ExecutionStep[]
  readonly groups: readonly ExecutionGroup[]
}

/** Neighbouring stages: from `first` up to, but without, `end`. */
export interface StageRange {
  readonly first: number
  readonly end: number
}

/** One row in one round. */
export interface ExecutionStage {
  /** The row's id and its round: "a1:2". */
  readonly id: string
  readonly row: WorkoutSetRow
  readonly round: number
  readonly load: ResolvedLoad
  readonly step: ExecutionStep
}

/** The rows of one set in one round. */
export interface ExecutionStep extends StageRange {
  readonly set: WorkoutSet
  readonly round: number
  readonly group: ExecutionGroup
}

/** All rounds of a block. */
export interface ExecutionGroup extends StageRange {
  /** The places of section and block, "0:2": a stored position names a group so. */
  readonly key: string
  readonly section: WorkoutSection
  readonly block: WorkoutBlock
}

export const restLabels = [
  'workout.session.rest',
  'workout.session.rest_timer',
  'workout.rows.rest_row',
  'workout.rows.rest_set',
  'workout.session.rest_round',
  'workout.block.rest_after_group',
  'workout.section.rest',
] as const

export type RestLabel = (typeof restLabels)[number]

export interface Rest {
  readonly seconds: number
  /** The key of the text that names it. */
  readonly label: RestLabel
}

export function planExecution(session: WorkoutProgramSession, basis: LoadBasis | null): ExecutionPlan {
  const stages: ExecutionStage[] = []
  const steps: ExecutionStep[] = []
  const groups: ExecutionGroup[] = []
  for (const [sectionPlace, section] of session.sections.entries()) {
    for (const [blockPlace, block] of section.blocks.entries()) {
      const first = stages.length
      const end = first + stagesInBlock(block)
      if (end === first) continue
      const group = { key: `${sectionPlace}:${blockPlace}`, section, block, first, end }
      groups.push(group)
      for (let round = 1; round <= block.roundsCount; round += 1) {
        for (const set of block.sets) {
          if (set.rows.length === 0) continue
          const step = { set, round, group, first: stages.length, end: stages.length + set.rows.length }
          steps.push(step)
          for (const row of set.rows) {
            stages.push({ id: `${row.id}:${round}`, row, round, load: resolveLoad(row, basis), step })
          }
        }
      }
    }
  }
  return { stages, steps, groups }
}

/** The rest that follows a stage: that of the widest part which ends with it, also where a narrower one is longer. */
export function restAfter({ stages }: ExecutionPlan, index: number): Rest | null {
  const stage = stages[index]
  if (!stage) return null
  const next = stages[index + 1]
  const { row, round, step } = stage
  const { section, block } = step.group
  const endsGroup = next?.step.group !== step.group
  return (
    (next?.step.group.section !== section && rest(section.restAfterSectionSeconds, 'workout.section.rest')) ||
    (endsGroup && rest(block.restAfterGroupSeconds, 'workout.block.rest_after_group')) ||
    (!endsGroup && next.round !== round && rest(block.restAfterRoundSeconds, 'workout.session.rest_round')) ||
    rest(row.restSeconds, next?.step === step ? 'workout.rows.rest_row' : 'workout.rows.rest_set')
  )
}

/** The share of a group, of a step or of the whole plan that is done, from 0 to 1. */
export function shareDone({ first, end }: StageRange, completed: number): number {
  return end === first ? 0 : Math.min(Math.max(completed - first, 0), end - first) / (end - first)
}

/** The round under way in a group: the last one when all is done. */
export function currentRound(
  { stages }: ExecutionPlan,
  { first, end }: ExecutionGroup,
  completed: number,
): number {
  return stages[Math.min(Math.max(completed, first), end - 1)]?.round ?? 1
}

/** Finished stages can be looked at again; of the others only the next one is open. */
export function canVisit({ stages }: ExecutionPlan, index: number, completed: number): boolean {
  return index >= 0 && index <= completed && index < stages.length
}

function rest(seconds: number | null, label: RestLabel): Rest | null {
  return seconds !== null && seconds > 0 ? { seconds, label } : null
}
