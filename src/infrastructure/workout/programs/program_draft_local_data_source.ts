import { AccountContext } from '@/core/context/account_context'
import { type JsonReader, type JsonRecord, list, mapOf, object, text } from '@/core/json/json_reader'
import { noAiWork, type WorkoutAiWork } from '@/domain/workout/ai/workout_ai_work'
import type { ProgramDraft } from '@/domain/workout/programs/program_draft'
import {
  type DraftSubject,
  editorSteps,
  type KeptDraft,
} from '@/domain/workout/programs/program_draft_repository'
import { readMovement } from '../movements/workout_movement_dto'
import { documentKeys, type WorkoutDocumentDao } from '../offline/workout_document_dao'
import { readProgramSessions } from './program_tree_dto'

export class ProgramDraftLocalDataSource {
  constructor(private readonly documents: Pick<WorkoutDocumentDao, 'get' | 'save' | 'delete'>) {}

  async get(subject: DraftSubject): Promise<KeptDraft | null> {
    const kept = await this.documents.get(AccountContext.currentId, keyOf(subject))
    return kept && readKeptDraft(kept)
  }

  save(subject: DraftSubject, kept: KeptDraft): Promise<void> {
    return this.documents.save(AccountContext.currentId, keyOf(subject), {
      ...kept,
      aiWork: aiWorkToJson(kept.aiWork),
    })
  }

  delete(subject: DraftSubject): Promise<void> {
    return this.documents.delete(AccountContext.currentId, keyOf(subject))
  }
}

const keyOf = ({ categoryId, programId }: DraftSubject) => documentKeys.programDraft(categoryId, programId)

const readSubject = object((field) => ({ id: field('id', text), version: field('version', text, null) }))

const readDraft: JsonReader<ProgramDraft> = object((field) => ({
  program: field('program', readSubject, null),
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
  aiWork: field('aiWork', readAiWork, noAiWork),
  draftId: field('draftId', text, null) ?? crypto.randomUUID(),
}))
