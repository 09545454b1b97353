import type { Result } from '@/core/errors/result'
import type { WorkoutAiWork } from '../ai/workout_ai_work'
import type { ProgramDraft } from './program_draft'

/** The saved program that is being changed, or a new one of a category. */
export interface DraftSubject {
  readonly categoryId: string
  readonly programId: string | null
}

export const editorSteps = ['details', 'sessions', 'review'] as const
export type EditorStep = (typeof editorSteps)[number]

/** A draft, and where in it its coach was. */
export interface KeptDraft {
  readonly draft: ProgramDraft
  readonly step: EditorStep
  /** The ids of the session, section and block that were open. */
  readonly open: readonly string[]
  readonly aiWork: WorkoutAiWork
  /** By which a new program is known before the service has given it an id. */
  readonly draftId: string
}

/** A draft as a list shows it. */
export interface ListedDraft {
  readonly subject: DraftSubject
  readonly name: string
}

/** Drafts live on this device alone, until they are saved or discarded. */
export abstract class ProgramDraftRepository {
  /** Of the library to which the category belongs, whatever has become of their programs. */
  abstract list(categoryId: string): Promise<Result<readonly ListedDraft[]>>
  abstract get(subject: DraftSubject): Promise<Result<KeptDraft | null>>
  abstract save(subject: DraftSubject, kept: KeptDraft): Promise<Result<void>>
  abstract delete(subject: DraftSubject): Promise<Result<void>>
}
