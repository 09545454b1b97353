import { AccountContext } from '@/core/context/account_context'
import { type JsonReader, type JsonRecord, list, mapOf, object, orNull, text } from '@/core/json/json_reader'
import type { WorkoutAiWork } from '@/domain/workout/ai/workout_ai_work'
import {
  contentOf,
  type DraftBasis,
  haveSameContent,
  type ProgramDraft,
} from '@/domain/workout/programs/program_draft'
import {
  type DraftSubject,
  editorSteps,
  type KeptDraft,
  type ListedDraft,
} from '@/domain/workout/programs/program_draft_repository'
import type { OpenChanges } from '@/infrastructure/http/open_changes'
import { within } from '@/platform/promises/within'
import { readMovement } from '../movements/workout_movement_dto'
import { documentKeys, type WorkoutDocumentDao } from '../offline/workout_document_dao'
import { readProgramSessions } from './program_tree_dto'
import type { WorkoutLibraryScope } from './workout_library_scope'
import { changeOfDraft, type WorkoutProgramRemoteDataSource } from './workout_program_remote_data_source'

/** In milliseconds: how long to wait for a slow network. */
const patience = 1000

export class ProgramDraftLocalDataSource {
  /**
   * The ids of listed drafts, for which it was just checked whether they were saved as programs. Opening such a draft
   * does not wait for another check.
   */
  private readonly lookedFor = new Set<string>()

  constructor(
    private readonly documents: Pick<WorkoutDocumentDao, 'get' | 'save' | 'delete' | 'list'>,
    private readonly library: Pick<WorkoutLibraryScope, 'isShared'>,
    private readonly programs: Pick<WorkoutProgramRemoteDataSource, 'findCreated'>,
    private readonly changes: Pick<OpenChanges, 'close'>,
  ) {}

  async list(libraryId: string): Promise<ListedDraft[]> {
    const { programDrafts } = documentKeys
    const kept = await this.documents.list(AccountContext.currentId, programDrafts, readListedDraft)
    const ofLibrary = kept.filter(({ value }) => this.library.isShared(libraryId, value.categoryId))
    const listed = await Promise.all(
      ofLibrary.map(async ({ key, value: { categoryId, name, draftId } }) => {
        const isNew = key === documentKeys.programDraft(categoryId, null)
        const subject = { categoryId, programId: isNew ? null : key.slice(programDrafts.length) }
        if (await this.putAwaySaved(subject, draftId)) return []
        this.lookedFor.add(draftId)
        return [{ subject, name }]
      }),
    )
    return listed.flat()
  }

  async get(subject: DraftSubject): Promise<KeptDraft | null> {
    const kept = await this.read(subject)
    if (!kept || this.lookedFor.delete(kept.draftId)) return kept
    return (await this.putAwaySaved(subject, kept.draftId)) ? null : kept
  }

  /** Returns null for a damaged draft, which would otherwise keep its coach from writing another one. */
  private async read(subject: DraftSubject): Promise<KeptDraft | null> {
    const stored = await this.documents.get(AccountContext.currentId, keyOf(subject))
    return stored && orNull(readKeptDraft)(stored)
  }

  /** Deletes a draft if it was saved as a program after all, and not changed since. Returns whether it was deleted. */
  private async putAwaySaved(subject: DraftSubject, draftId: string): Promise<boolean> {
    const look = this.programs.findCreated(subject.categoryId, draftId)
    // If the service does not answer in time, the draft stays, so that its coach need not wait.
    const program = await within(patience, look).catch(() => null)
    const kept = program && (await this.read(subject))
    if (!kept || !haveSameContent(program, contentOf(kept.draft))) return false
    await this.delete(subject)
    return true
  }

  save(subject: DraftSubject, kept: KeptDraft): Promise<void> {
    return this.documents.save(AccountContext.currentId, keyOf(subject), {
      ...kept,
      categoryId: subject.categoryId,
      aiWork: aiWorkToJson(kept.aiWork),
    })
  }

  async delete(subject: DraftSubject): Promise<void> {
    const accountId = AccountContext.currentId
    const kept = await this.documents.get(accountId, keyOf(subject))
    await this.documents.delete(accountId, keyOf(subject))
    if (typeof kept?.draftId === 'string') await this.changes.close(changeOfDraft(kept.draftId))
  }
}

const keyOf = ({ categoryId, programId }: DraftSubject) => documentKeys.programDraft(categoryId, programId)

const readListedDraft = object((field) => ({
  categoryId: field('categoryId', text),
  name: field('draft', readName),
  draftId: field('draftId', text),
}))
const readName = object((field) => field('name', text))

const readBasis: JsonReader<DraftBasis> = object((field) => ({
  id: field('id', text),
  version: field('version', text, null),
  name: field('name', text),
  known: field('known', list(text)),
}))

const readDraft: JsonReader<ProgramDraft> = object((field) => ({
  program: field('program', readBasis, null),
  name: field('name', text),
  description: field('description', text),
  scheduleType: field('scheduleType', text),
  intervalDays: field('intervalDays', text),
  repeatWeeks: field('repeatWeeks', text),
  rotationCount: field('rotationCount', text),
  sessions: field('sessions', readProgramSessions),
}))

const aiWorkToJson = ({ movements, categoryNames, ...texts }: WorkoutAiWork): JsonRecord => ({
  ...texts,
  movements: movements.map((movement) => ({ ...movement, id: movement.movementId })),
  categoryNames: Object.fromEntries(categoryNames),
})

const readAiWork: JsonReader<WorkoutAiWork> = object((field) => ({
  request: field('request', text),
  answer: field('answer', text),
  movements: field('movements', list(readMovement)),
  categoryNames: new Map(Object.entries(field('categoryNames', mapOf(text)))),
}))

const readKeptDraft: JsonReader<KeptDraft> = object((field) => ({
  draft: field('draft', readDraft),
  step: editorSteps.find((step) => step === field('step', text)) ?? 'details',
  open: field('open', list(text)),
  aiWork: field('aiWork', readAiWork),
  draftId: field('draftId', text),
}))
