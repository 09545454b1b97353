import type { Result } from '@/core/errors/result'
import type { WorkoutAiWork } from '../ai/workout_ai_work'
import type { ProgramDraft } from './program_draft'

/** What the coach has opened in the editor: a saved program, or a new one in the category if `programId` is null. */
export interface DraftSubject {
  readonly categoryId: string
  readonly programId: string | null
}

export const editorSteps = ['details', 'sessions', 'review'] as const
export type EditorStep = (typeof editorSteps)[number]

/** A stored draft, and where in the editor its coach was. */
export interface KeptDraft {
  readonly draft: ProgramDraft
  readonly step: EditorStep
  /** The ids of the session, section and block that were open. */
  readonly open: readonly string[]
  readonly aiWork: WorkoutAiWork
  /** Identifies the draft, so that a new program is not saved twice. */
  readonly draftId: string
}

/** A draft as a list shows it. */
export interface ListedDraft {
  readonly subject: DraftSubject
  readonly name: string
}

/** Stores drafts on this device only, until they are saved as programs or discarded. */
export abstract class ProgramDraftRepository {
  /** The drafts in the category's library, even if the programs that they change no longer exist. */
  abstract list(categoryId: string): Promise<Result<readonly ListedDraft[]>>
  abstract get(subject: DraftSubject): Promise<Result<KeptDraft | null>>
  abstract save(subject: DraftSubject, kept: KeptDraft): Promise<Result<void>>
  abstract delete(subject: DraftSubject): Promise<Result<void>>
}
