import { withoutHiddenNumbers } from './prescription'
import { type ProgramSchedule, usedSchedule } from './program_schedule'
import type { WorkoutProgramSession } from './program_tree'

/** What a coach writes in a program. Drafts, saved programs and requests have it in common. */
export interface ProgramContent extends ProgramSchedule {
  readonly name: string
  readonly description: string
  readonly sessions: readonly WorkoutProgramSession[]
}

/** `inactive` programs are shown as drafts. */
export type WorkoutProgramStatus = 'active' | 'inactive' | 'unknown'

/** A program of a coach's library. */
export interface WorkoutProgram extends ProgramContent {
  readonly id: string
  readonly categoryId: string
  readonly groupId: string | null
  /**
   * The version that was read. Most changes include it, so that the service can refuse those that are based on an old
   * version.
   */
  readonly version: string | null
  readonly status: WorkoutProgramStatus
  /** Counted by the service, because programs in a list come without their sessions. */
  readonly sessionCount: number | null
  readonly assignmentCount: number
  readonly isArchived: boolean
  readonly isLocked: boolean
}

/** Prepares the content for saving: trims texts, numbers the sessions and removes values that the form hides. */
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
