import { merge, type Observable } from 'rxjs'
import { type Failure, ValidationFailure } from '@/core/errors/failure'
import type { TextKey } from '@/core/texts/text_table'
import type { WorkoutAiDraft } from '@/domain/workout/ai/workout_ai_contract'
import { noAiWork, type WorkoutAiWork } from '@/domain/workout/ai/workout_ai_work'
import type { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import {
  contentOf,
  type DraftFault,
  draftOf,
  draftOnTopOf,
  emptyDraft,
  findDetailsFault,
  findDraftFault,
  haveSameContent,
  knowingItself,
  type ProgramDraft,
  rebaseDraft,
} from '@/domain/workout/programs/program_draft'
import {
  type DraftSubject,
  type EditorStep,
  editorSteps,
  type KeptDraft,
  type ProgramDraftRepository,
} from '@/domain/workout/programs/program_draft_repository'
import { findTightLimit, type LimitUse } from '@/domain/workout/programs/program_limits'
import { type ProgramSchedule, usedSchedule } from '@/domain/workout/programs/program_schedule'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import type { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { Cubit } from '@/platform/state_holders/cubit'
import { equalValues } from '@/platform/state_holders/equal_values'
import { afterPause } from '@/platform/streams/after_pause'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import { findMissingMovement, type MissingMovement } from './missing_movement'

/** Something has happened to the draft or its program. The coach has to know it, and sometimes to decide what to do. */
export type DraftNews =
  /** The draft was written earlier, and has been restored. */
  | { readonly kind: 'restored' }
  /** The program was changed elsewhere after it was loaded. `saved` is its new version. */
  | { readonly kind: 'changed'; readonly saved: WorkoutProgram }
  /** The program was locked or deleted. The draft can still be saved as a new program. */
  | { readonly kind: 'closed'; readonly reason: TextKey }
  /**
   * A movement of the draft is no longer in the library. The draft cannot be saved as long as it contains the movement.
   */
  | ({ readonly kind: 'movementGone' } & MissingMovement)

export interface ProgramEditorState {
  /** Null until it has loaded. */
  readonly draft: ProgramDraft | null
  /** Why the draft or the program could not be loaded. */
  readonly failure: Failure | null
  readonly step: EditorStep
  /** The ids of the session, section and block that are open. */
  readonly open: readonly string[]
  readonly aiWork: WorkoutAiWork
  readonly draftId: string
  /** There are unsaved changes, of the program or of the request to the AI assistant. */
  readonly isDirty: boolean
  readonly progress: 'writing' | 'saving' | 'saved'
  readonly news: DraftNews | null
  readonly tightLimit: LimitUse | null
}

/** Changes the sessions of the draft, with the functions of `program_edits.ts`. */
export type EditSessions = (
  change: (sessions: readonly WorkoutProgramSession[]) => readonly WorkoutProgramSession[],
) => void

interface ProgramEditor {
  readonly subject: DraftSubject
  readonly programs: Pick<WorkoutProgramRepository, 'get' | 'create' | 'update'>
  readonly movements: Pick<WorkoutMovementRepository, 'listCategories' | 'list'>
  readonly drafts: Pick<ProgramDraftRepository, 'get' | 'save' | 'delete'>
  /** Emits when the application goes to the background, from which it may never return. */
  readonly hidden$: Observable<void>
}

/** In milliseconds: after such a pause in the coach's work, the draft is stored. */
const pause = 500

/** Edits a program. The draft is stored on this device all the time, until the coach saves or discards it. */
export class ProgramEditorCubit extends Cubit<ProgramEditorState, Notice> {
  private readonly writes = new AsyncMutex()
  private kept: KeptDraft | null = null
  private canKeep = true
  /** The `draftId` of a draft that was restored; empty if there was none. */
  private restoredId = ''

  constructor(private readonly editor: ProgramEditor) {
    super({
      draft: null,
      failure: null,
      step: 'details',
      open: [],
      aiWork: noAiWork,
      draftId: crypto.randomUUID(),
      isDirty: false,
      progress: 'writing',
      news: null,
      tightLimit: null,
    })
    this.own(
      merge(this.stream.pipe(afterPause(pause)), editor.hidden$).subscribe(() => {
        this.patch({ tightLimit: findTightLimit(this.state.draft?.sessions ?? []) })
        void this.keep()
      }),
    )
  }

  override close(): void {
    void this.keep()
    super.close()
  }

  readonly load = async (): Promise<void> => {
    const { subject, drafts } = this.editor
    const wanted = this.begin('load')
    this.patch({ failure: null })
    const kept = await drafts.get(subject)
    if (!wanted()) return
    if (!kept.ok) return this.patch({ failure: kept.failure })
    if (kept.value) {
      this.kept = kept.value
      this.restoredId = kept.value.draftId
      this.patch({ ...kept.value, isDirty: true, news: { kind: 'restored' } })
    } else if (subject.programId === null) {
      return this.patch({ draft: emptyDraft })
    }
    const programId = this.state.draft ? this.state.draft.program?.id : subject.programId
    if (!programId) return
    const found = await this.editor.programs.get(programId)
    if (!wanted()) return
    if (found.ok) this.compare(found.value)
    // Without a network, the coach can continue with the stored draft.
    else if (!this.state.draft) this.patch({ failure: found.failure })
    else if (isClosed(found.failure))
      this.patch({ news: { kind: 'closed', reason: found.failure.messageKey } })
  }

  /** Changes the name, the description or the schedule. */
  readonly write = (details: Partial<Omit<ProgramDraft, 'program' | 'sessions'>>): void => {
    this.revise((draft) => ({ ...draft, ...details }))
  }

  readonly edit: EditSessions = (change) => {
    this.revise((draft) => {
      const sessions = change(draft.sessions)
      return sessions === draft.sessions ? draft : { ...draft, sessions }
    })
  }

  /** Returns the schedule for the AI assistant. If the details are not valid, tells the coach why and returns null. */
  readonly settleSchedule = (): ProgramSchedule | null => {
    const { draft } = this.state
    if (!draft) return null
    const message = findDetailsFault(draft, { mayBeUnnamed: true })
    if (message) this.tell({ message, place: 'details' })
    return message ? null : usedSchedule(contentOf(draft))
  }

  readonly keepAiWork = (aiWork: WorkoutAiWork): void => {
    if (this.state.progress === 'writing') this.patch({ aiWork, isDirty: true })
  }

  /** Replaces the content of the draft with the program that an AI assistant has written. */
  readonly takeOver = (written: WorkoutAiDraft): void => {
    this.revise((draft) => ({ ...draft, ...written }))
    this.patch({ step: 'review', open: [] })
  }

  /** Opens a step. Going forward is only possible without faults; otherwise, the coach is told the first one. */
  readonly goTo = (step: EditorStep): void => {
    const { draft } = this.state
    if (!draft || step === this.state.step) return
    const isBack = editorSteps.indexOf(step) < editorSteps.indexOf(this.state.step)
    const fault = isBack ? null : this.findFault(draft, step)
    if (fault) this.tell(fault)
    else this.patch({ step, open: [] })
  }

  /** Opens the session, section or block to which the ids lead; without ids the list of sessions. */
  readonly enter = (...open: readonly string[]): void => this.patch({ step: 'sessions', open })

  /** Leaves the innermost part that is open. */
  readonly goUp = (): void => this.enter(...this.state.open.slice(0, -1))

  /**
   * Returns the id of the saved program, or null if it was not saved. After a fault or a failure, tells the coach why.
   */
  readonly save = async (): Promise<string | null> => {
    const { draft, progress, news } = this.state
    if (!draft || progress !== 'writing') return null
    const fault = findDraftFault(draft)
    if (fault) this.tell(fault)
    else if (news?.kind === 'changed' || news?.kind === 'closed') {
      this.announce({ type: 'error', messageKey: 'workout.editor.decide_first' })
    } else {
      const sent = knowingItself(draft)
      this.patch({ draft: sent, progress: 'saving', news: null })
      await this.keep()
      const id = await this.send(sent)
      this.patch({ progress: id ? 'saved' : 'writing' })
      if (id) {
        await this.forget()
        this.announce(successNotice('workout.program.changes_saved'))
      }
      return id
    }
    return null
  }

  /** Deletes the unsaved changes. */
  readonly discard = async (): Promise<void> => void (await this.forget())

  /** Deletes the unsaved changes and begins again, with the saved program or an empty one. */
  readonly startOver = async (): Promise<void> => {
    await this.forget()
    this.patch({ draft: null, news: null, step: 'details', open: [], aiWork: noAiWork })
    await this.load()
  }

  readonly dismissNews = (): void => this.patch({ news: null })

  /** After a change elsewhere: keeps the draft, which will replace the other version as soon as it is saved. */
  readonly preferDraft = (): void => {
    const { news } = this.state
    if (news?.kind !== 'changed') return
    this.revise((draft) => draftOnTopOf(news.saved, draft))
    this.patch({ news: null })
  }

  /** After a change elsewhere: discards the draft, and continues with the other version. */
  readonly preferSaved = async (): Promise<void> => {
    const { news } = this.state
    if (news?.kind !== 'changed') return
    this.patch({ draft: draftOf(news.saved), open: [], news: null })
    await this.forget()
  }

  /** Turns the draft into a new program, and leaves the old one as it is. */
  readonly makeNew = (): void => {
    this.revise((draft) => ({ ...draft, program: null }))
    this.patch({ news: null, draftId: crypto.randomUUID() })
  }

  /** Stores the unsaved changes on this device, in case the application ends. */
  readonly keep = (): Promise<void> =>
    this.writes.synchronized(async () => {
      const { draft, step, open, aiWork, draftId, isDirty } = this.state
      if (!draft || !isDirty) return
      const kept = { draft, step, open, aiWork, draftId }
      if (equalValues(kept, this.kept)) return
      const done = await this.editor.drafts.save(this.editor.subject, kept)
      if (done.ok) this.kept = kept
      else if (this.canKeep) this.announce(errorNotice(done.failure))
      this.canKeep = done.ok
    })

  /** Stores the draft before the coach leaves the editor. If that fails, tells them and returns false. */
  readonly keepForLater = async (): Promise<boolean> => {
    this.canKeep = true
    await this.keep()
    return this.canKeep
  }

  private forget(): Promise<unknown> {
    this.patch({ isDirty: false, draftId: crypto.randomUUID() })
    this.kept = null
    return this.writes.synchronized(() => this.editor.drafts.delete(this.editor.subject))
  }

  private revise(change: (draft: ProgramDraft) => ProgramDraft): void {
    const { draft, progress, news } = this.state
    const revised = draft && change(draft)
    if (revised === draft || progress !== 'writing') return
    // The change may have replaced the missing movement. If not, the next attempt to save will tell.
    this.patch({ draft: revised, isDirty: true, news: news?.kind === 'movementGone' ? null : news })
  }

  private findFault(draft: ProgramDraft, step: EditorStep): DraftFault | null {
    if (step === 'review') return findDraftFault(draft)
    const message = findDetailsFault(draft)
    return message && { message, place: 'details' }
  }

  private tell({ message, place }: DraftFault): void {
    if (place === 'details') this.patch({ step: 'details', open: [] })
    else if (place) this.enter(...place)
    this.announce(errorNotice({ messageKey: message }))
  }

  private async send(draft: ProgramDraft, isRebased = false): Promise<string | null> {
    const { programs, movements, subject } = this.editor
    const content = contentOf(draft)
    const { draftId: id } = this.state
    const saved = await (draft.program
      ? programs.update(draft.program, content)
      : programs.create(subject.categoryId, content, {
          id,
          isRestored: id === this.restoredId,
          originalId: subject.programId,
        }))
    if (saved.ok) return saved.value.id
    const { failure } = saved
    if (draft.program && failure.messageKey === 'workout.program.stale_version') {
      const found = await programs.get(draft.program.id)
      if (!found.ok) this.announce(errorNotice(found.failure))
      // The program already has the same content: another device has saved it, for example.
      else if (haveSameContent(found.value, content)) return found.value.id
      else {
        const rebased = isRebased ? null : rebaseDraft(found.value, draft)
        this.patch(rebased ? { draft: rebased } : { news: { kind: 'changed', saved: found.value } })
        if (rebased) return this.send(rebased, true)
      }
    } else if (isClosed(failure)) this.patch({ news: { kind: 'closed', reason: failure.messageKey } })
    else {
      const isRefused = failure instanceof ValidationFailure
      const missing = isRefused && (await findMissingMovement(movements, subject.categoryId, draft.sessions))
      if (missing) {
        this.enter(...missing.place)
        this.patch({ news: { kind: 'movementGone', ...missing } })
      } else this.announce(errorNotice(failure))
    }
    return null
  }

  /** Begins a draft of the saved program or, if there is a draft, checks whether the program has changed meanwhile. */
  private compare(saved: WorkoutProgram): void {
    const { draft } = this.state
    if (!draft) this.patch({ draft: draftOf(saved) })
    else if (haveSameContent(saved, contentOf(draft))) {
      // Nothing is left to save: the draft was saved before, for example, but the answer was lost.
      this.patch({ draft: draftOf(saved), open: [], news: null })
      void this.forget()
    } else {
      const rebased = rebaseDraft(saved, draft)
      this.patch(rebased ? { draft: rebased } : { news: { kind: 'changed', saved } })
    }
    if (saved.isLocked) {
      this.patch({ news: { kind: 'closed', reason: 'workout.program.locked_details' } })
    }
  }
}

/** Whether the program was locked or deleted, and takes no more changes. */
const isClosed = ({ messageKey }: Failure): boolean =>
  messageKey === 'workout.program.locked_details' || messageKey === 'workout.program.deleted'
