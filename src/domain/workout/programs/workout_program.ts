import { withoutHiddenNumbers } from './prescription'
import { type ProgramSchedule, usedSchedule } from './program_schedule'
import type { WorkoutProgramSession } from './program_tree'

/** What a coach writes: the same in a draft, in a saved program and in what is sent. */
export interface ProgramContent extends ProgramSchedule {
  readonly name: string
  readonly description: string
  readonly sessions: readonly WorkoutProgramSession[]
}

/** `inactive` is what a list calls a draft. */
export type WorkoutProgramStatus = 'active' | 'inactive' | 'unknown'

/** A program of a coach's library. */
export interface WorkoutProgram extends ProgramContent {
  readonly id: string
  readonly categoryId: string
  readonly groupId: string | null
  /** The service's own mark of what was read. It goes back with each change, which is refused when it is old. */
  readonly version: string | null
  readonly status: WorkoutProgramStatus
  /** As the service counts them; a list has no sessions. */
  readonly sessionCount: number | null
  readonly assignmentCount: number
  readonly isArchived: boolean
  readonly isLocked: boolean
}

/** The content as it is saved: trimmed, in its order, and without values that no form shows. */
export function contentToSave(content: ProgramContent): ProgramContent {
  const schedule = usedSchedule(content)
  return {
    ...schedule,
    name: content.name.trim(),
    description: content.description.trim(),
    sessions: content.sessions.map((session, orderIndex) => ({
      ...session,
      name: session.name.trim(),
      orderIndex,
      scheduleType: schedule.scheduleType,
      dayOfWeek: schedule.scheduleType === 'Weekly' ? session.dayOfWeek : null,
      intervalDays: schedule.scheduleType === 'Interval' ? session.intervalDays : null,
      sections: session.sections.map((section) => ({
        ...section,
        blocks: section.blocks.map((block) => ({
          ...block,
          sets: block.sets.map((set) => ({ ...set, rows: set.rows.map(withoutHiddenNumbers) })),
        })),
      })),
    })),
  }
}
