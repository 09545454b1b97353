/*
 * Builds program trees for tests from the rows up: each function takes finished children and fills
 * the other fields with plain defaults. A part starts with the place 0 unless its values say
 * otherwise, and its parent then gives it the real one. Sessions get no parent here, so a caller
 * with several must number them where places matter.
 */
import type {
  WorkoutBlock,
  WorkoutProgramSession,
  WorkoutSection,
  WorkoutSet,
  WorkoutSetRow,
} from '../program_tree'

/** Functions that create parts of programs for tests. They number the children by their order. */

export function row(id: string, values: Partial<WorkoutSetRow> = {}): WorkoutSetRow {
  return {
    id,
    orderIndex: 0,
    movementId: `movement-${id}`,
    movementName: `Movement ${id}`,
    attachments: [],
    targetType: 'reps',
    targetValue: 10,
    targetRepMin: null,
    targetRepMax: null,
    loadType: 'none',
    loadValue: null,
    targetRpe: null,
    targetRir: null,
    restSeconds: null,
    notes: null,
    ...values,
  }
}

export function set(id: string, ...rows: WorkoutSetRow[]): WorkoutSet {
  return { id, orderIndex: 0, rows: inOrder(rows) }
}

/**
 * `values` is spread last, so it overrides the defaults and would even replace the numbered
 * `sets`.
 */
export function block(id: string, values: Partial<WorkoutBlock>, ...sets: WorkoutSet[]): WorkoutBlock {
  return {
    id,
    orderIndex: 0,
    name: null,
    roundsCount: 1,
    restAfterRoundSeconds: 0,
    restAfterGroupSeconds: 0,
    sets: inOrder(sets),
    ...values,
  }
}

export function section(
  id: string,
  values: Partial<WorkoutSection>,
  ...blocks: WorkoutBlock[]
): WorkoutSection {
  return { id, orderIndex: 0, name: id, restAfterSectionSeconds: 0, blocks: inOrder(blocks), ...values }
}

export function session(id: string, ...sections: WorkoutSection[]): WorkoutProgramSession {
  return {
    id,
    orderIndex: 0,
    name: id,
    weekOffset: 0,
    dayOfWeek: null,
    scheduleType: 'Flexible',
    intervalDays: null,
    sections: inOrder(sections),
  }
}

/**
 * Copies each part, so the object in the tree is not the one that was passed in.
 */
function inOrder<Part extends { readonly orderIndex: number }>(parts: readonly Part[]): Part[] {
  return parts.map((part, orderIndex) => ({ ...part, orderIndex }))
}
