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
 * The stages of a session in the order in which an athlete does them: section after section, block after block, round
 * after round, set after set, row after row. The plan is made when a run is opened. The progress of the run is kept
 * apart from it: the number of finished stages, and the athlete's `RunPosition`.
 */
export interface ExecutionPlan {
  readonly stages: readonly ExecutionStage[]
  readonly steps: readonly ExecutionStep[]
  readonly groups: readonly ExecutionGroup[]
}

/** A range of stages, by their indexes: from `first` up to, but not including, `end`. */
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
  /** The indexes of section and block, such as "0:2". Stored positions refer to the group by this key. */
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
  /** The key of the text that names the kind of rest. */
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

/**
 * Returns the rest after a stage. If a larger part ends with the stage (a round before the last one, a block or a
 * section), the largest one that has a rest decides, even if a smaller part has a longer rest.
 */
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

/** The current round of a group; the last one if the group is finished. */
export function currentRound(
  { stages }: ExecutionPlan,
  { first, end }: ExecutionGroup,
  completed: number,
): number {
  return stages[Math.min(Math.max(completed, first), end - 1)]?.round ?? 1
}

/** Whether the athlete can open a stage: a finished one, to look at it again, or the next one to do. */
export function canVisit({ stages }: ExecutionPlan, index: number, completed: number): boolean {
  return index >= 0 && index <= completed && index < stages.length
}

function rest(seconds: number | null, label: RestLabel): Rest | null {
  return seconds !== null && seconds > 0 ? { seconds, label } : null
}
