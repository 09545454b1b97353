import type { WorkoutMovement } from '../movements/workout_movement'
import type {
  WorkoutBlock,
  WorkoutProgramSession,
  WorkoutSection,
  WorkoutSet,
  WorkoutSetRow,
} from './program_tree'

// New parts that a coach adds to a program. Their `orderIndex` is set when they are added to a list.

export const newPartId = (): string => `draft-${crypto.randomUUID()}`

export const newSession = (
  values: Pick<WorkoutProgramSession, 'name' | 'dayOfWeek'>,
): WorkoutProgramSession => ({
  id: newPartId(),
  orderIndex: 0,
  weekOffset: 0,
  scheduleType: 'Flexible',
  intervalDays: null,
  sections: [],
  ...values,
})

export const newSection = (
  values: Pick<WorkoutSection, 'name' | 'restAfterSectionSeconds'>,
): WorkoutSection => ({ id: newPartId(), orderIndex: 0, blocks: [], ...values })

export const newBlock = (name: string): WorkoutBlock => ({
  id: newPartId(),
  orderIndex: 0,
  name,
  roundsCount: 1,
  restAfterRoundSeconds: 0,
  restAfterGroupSeconds: 0,
  sets: [],
})

/** A set of one movement, with 8 to 12 repetitions. */
export const newSet = (movement: WorkoutMovement): WorkoutSet => ({
  id: newPartId(),
  orderIndex: 0,
  rows: [
    {
      id: newPartId(),
      orderIndex: 0,
      ...movementInRow(movement),
      targetType: 'repRange',
      targetValue: null,
      targetRepMin: 8,
      targetRepMax: 12,
      loadType: 'none',
      loadValue: null,
      targetRpe: null,
      targetRir: null,
      restSeconds: null,
      notes: null,
    },
  ],
})

/** The fields that a row copies from its movement. */
export const movementInRow = ({
  movementId,
  name,
  attachments,
}: WorkoutMovement): Pick<WorkoutSetRow, 'movementId' | 'movementName' | 'attachments'> => ({
  movementId,
  movementName: name,
  attachments,
})
