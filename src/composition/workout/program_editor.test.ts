import { expect, it, vi } from 'vitest'
import { memoryDevice } from '@/composition/test/memory_device'
import { runningServices } from '@/composition/test/running_services'
import { trainingPhone } from '@/composition/test/training_phone'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result } from '@/core/errors/result'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import { newBlock, newSection, newSession, newSet } from '@/domain/workout/programs/new_parts'
import { ProgramDraftRepository } from '@/domain/workout/programs/program_draft_repository'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import { documentKeys, WorkoutDocumentDao } from '@/infrastructure/workout/offline/workout_document_dao'
import type { Notice } from '@/presentation/shared/notices/notice'
import { athlete, coach } from '../../../local_services/people/first_people'
import { bodybuilding } from '../../../local_services/people/sports'
import { createNewAssignment } from './new_assignment'
import { createProgramEditor } from './program_editor'

const running = runningServices()

/** Returns the coach's phone. Given the same device again, it restarts the application. */
async function takePhone(device = memoryDevice()) {
  const phone = await trainingPhone(running, coach, device)
  const open = async (programId: string | null) => {
    const editor = createProgramEditor(phone.services.get, {
      accountId: coach.id,
      workspace: { categoryId: bodybuilding.id },
      programId,
    })
    const notices: string[] = []
    editor.effects.subscribe(({ messageKey }: Notice) => notices.push(messageKey))
    await editor.load()
    return Object.assign(editor, { notices })
  }
  return { ...phone, device, open }
}

type CoachsPhone = Awaited<ReturnType<typeof takePhone>>

async function aSession({ ask }: CoachsPhone, name: string) {
  const [drawer] = await ask(WorkoutMovementRepository, (movements) =>
    movements.listCategories(bodybuilding.id),
  )
  const { items } = await ask(WorkoutMovementRepository, (movements) =>
    movements.list(bodybuilding.id, String(drawer?.id), 1),
  )
  const [movement] = items
  if (!movement?.attachments.length) throw new Error('There is no movement with a picture')
  const section = newSection({ name: 'Main', restAfterSectionSeconds: 60 })
  const blocks = [{ ...newBlock('Press'), sets: [newSet(movement)] }]
  return { ...newSession({ name, dayOfWeek: 7 }), sections: [{ ...section, blocks }] }
}

/** Saves a program that is assigned to nobody, so that it can still be changed. Returns its id. */
async function aProgram(phone: CoachsPhone): Promise<string> {
  const editor = await phone.open(null)
  editor.write({ name: 'Strength', scheduleType: 'Flexible' })
  const session = await aSession(phone, 'Upper body')
  editor.edit(() => [session])
  const id = await editor.save()
  if (!id) throw new Error(`The program was not saved: ${editor.notices}`)
  return id
}

/** Returns the names of the programs that the tests have written. */
async function namesOf({ ask }: CoachsPhone): Promise<string[]> {
  const filter = { categoryId: bodybuilding.id, query: 'Stren', isArchived: false, isAssignable: false }
  return (await ask(WorkoutProgramRepository, (programs) => programs.list(filter, null))).items.map(
    ({ name }) => name,
  )
}

it('restores what was written before the application ended, and saves it', async () => {
  const phone = await takePhone()
  const editor = await phone.open(null)
  editor.write({ name: 'Strength', scheduleType: 'Weekly', repeatWeeks: '8', rotationCount: '3' })
  const session = await aSession(phone, 'Upper body')
  editor.edit(() => [session])
  editor.enter(session.id)
  await editor.keep()

  const again = await takePhone(phone.device)
  const restored = await again.open(null)
  const { draft, step, open, isDirty, news } = editor.state
  expect(restored.state).toMatchObject({ draft, step, open, isDirty, news: { kind: 'restored' } })
  expect(news).toBeNull()

  running.services.faults.order({ method: 'POST', path: '*/Workouts/programs', answer: { status: 503 } })
  expect(await restored.save()).toBeNull()
  expect(restored.state).toMatchObject({ isDirty: true, progress: 'writing' })
  const id = String(await restored.save())
  const saved = await again.ask(WorkoutProgramRepository, (programs) => programs.get(id))
  expect(saved).toMatchObject({ name: 'Strength', repeatWeeks: 8, rotationCount: null, status: 'active' })
  expect((await again.open(null)).state).toMatchObject({ isDirty: false, draft: { name: '' } })
})

it('keeps the draft of a program that somebody else has changed, and lets the coach decide', async () => {
  const mine = await takePhone()
  const other = await takePhone()
  const id = await aProgram(mine)
  const [editor, faster] = [await mine.open(id), await other.open(id)]
  faster.write({ name: 'Faster' })
  editor.write({ name: 'Slower' })
  expect(await faster.save()).toBe(id)
  expect(await editor.save()).toBeNull()
  expect(editor.state).toMatchObject({
    draft: { name: 'Slower' },
    news: { kind: 'changed', saved: { name: 'Faster' } },
  })
  expect(await editor.save()).toBeNull()
  expect(editor.notices).toEqual(['workout.editor.decide_first'])

  // An editor that is opened again asks the same question.
  const reopened = await mine.open(id)
  expect(reopened.state).toMatchObject({ draft: { name: 'Slower' }, news: { kind: 'changed' } })
  reopened.preferDraft()
  expect(await reopened.save()).toBe(id)

  await editor.preferSaved()
  expect(editor.state).toMatchObject({ draft: { name: 'Faster' }, isDirty: false, news: null })
})

it('asks only about changes to the content, not if the program was archived, restored or renamed', async () => {
  const phone = await takePhone()
  const id = await aProgram(phone)
  const change = (
    work: (programs: WorkoutProgramRepository, read: WorkoutProgram) => Promise<Result<unknown>>,
  ) =>
    phone.ask(WorkoutProgramRepository, async (programs) => {
      const read = await programs.get(id)
      return read.ok ? work(programs, read.value) : read
    })
  const editor = await phone.open(id)
  editor.write({ description: 'Heavier' })
  await editor.keep()
  await change((programs, read) => programs.setArchived(read, true))
  await change((programs, read) => programs.setArchived(read, false))
  await change((programs, read) => programs.rename(read, 'Power'))
  const reopened = await phone.open(id)
  expect(reopened.state).toMatchObject({
    draft: { name: 'Power', description: 'Heavier' },
    news: { kind: 'restored' },
  })
  expect(await editor.save()).toBe(id)
  const saved = await phone.ask(WorkoutProgramRepository, (programs) => programs.get(id))
  expect(saved).toMatchObject({ name: 'Power', description: 'Heavier' })
})

it('does not offer a draft that had been saved when the application ended', async () => {
  const phone = await takePhone()
  const editor = await phone.open(null)
  editor.write({ name: 'Strength', scheduleType: 'Flexible' })
  const session = await aSession(phone, 'Upper body')
  editor.edit(() => [session])
  const drafts = phone.services.get(ProgramDraftRepository)
  const forget = vi.spyOn(drafts, 'delete').mockReturnValue(new Promise(() => {}))
  void editor.save()
  await expect.poll(() => forget.mock.calls.length).toBe(1)

  const again = await (await takePhone(phone.device)).open(null)
  expect(again.state).toMatchObject({ isDirty: false, news: null, draft: { name: '' } })
  expect(await namesOf(phone)).toEqual(['Strength'])
})

it('names the row whose movement was deleted meanwhile', async () => {
  const phone = await takePhone()
  const editor = await phone.open(null)
  editor.write({ name: 'Strength', scheduleType: 'Flexible' })
  const whole = await aSession(phone, 'Upper body')
  const created = await phone.ask(WorkoutMovementRepository, (movements) =>
    movements.create(bodybuilding.id, { name: 'Lunge', movementCategoryId: null }),
  )
  const [section] = whole.sections
  const [block] = section?.blocks ?? []
  if (!section || !block) throw new Error('There is no block')
  const sets = [...block.sets, { ...newSet(created), orderIndex: 1 }]
  editor.edit(() => [{ ...whole, sections: [{ ...section, blocks: [{ ...block, sets }] }] }])
  await phone.ask(WorkoutMovementRepository, (movements) =>
    movements.delete(bodybuilding.id, created.movementId),
  )
  expect(await editor.save()).toBeNull()
  expect(editor.state).toMatchObject({
    open: [whole.id, section.id, block.id],
    news: { kind: 'movementGone', name: 'Lunge', set: 2 },
  })
})

it('warns of unsaved changes before a program is assigned, and keeps them as a draft afterwards', async () => {
  const phone = await takePhone()
  const id = await aProgram(phone)
  const editor = await phone.open(id)
  editor.write({ description: 'Heavier' })
  await editor.keep()
  const form = createNewAssignment(phone.services.get, {
    ...{ accountId: coach.id, workspace: { categoryId: bodybuilding.id } },
    ...{ programId: id, athleteId: athlete.id },
  })
  await form.load()
  expect(form.state.hasDraft).toBe(true)
  form.writeAmount('0')
  form.chooseEnd(form.state.startDate)
  const assignment = form.compose()
  expect(assignment && (await form.send(assignment))).toEqual(expect.any(String))

  const damaged = documentKeys.programDraft(bodybuilding.id, 'damaged')
  await phone.services.get(WorkoutDocumentDao).save(coach.id, damaged, {})
  const listed = await phone.ask(ProgramDraftRepository, (drafts) => drafts.list(bodybuilding.id))
  expect(listed).toEqual([{ name: 'Strength', subject: { categoryId: bodybuilding.id, programId: id } }])
  const reopened = await phone.open(id)
  expect(reopened.state.news).toEqual({ kind: 'closed', reason: 'workout.program.locked_details' })
  reopened.makeNew()
  expect(await reopened.save()).not.toBe(id)
  expect(await phone.ask(ProgramDraftRepository, (drafts) => drafts.list(bodybuilding.id))).toEqual([])
})

it('does not let the coach leave a draft that cannot be stored, and says so each time', async () => {
  const phone = await takePhone()
  const editor = await phone.open(null)
  const drafts = phone.services.get(ProgramDraftRepository)
  const save = vi.spyOn(drafts, 'save').mockResolvedValue(failed(new StorageFailure()))
  editor.write({ name: 'Strength' })
  await editor.keep()
  await editor.keep()
  expect(editor.notices).toEqual(['errors.storage'])
  expect(await editor.keepForLater()).toBe(false)
  expect(editor.notices).toEqual(['errors.storage', 'errors.storage'])
  save.mockRestore()
  expect(await editor.keepForLater()).toBe(true)

  // If the stored draft cannot be read for a moment, no empty program takes its place.
  vi.spyOn(drafts, 'get').mockResolvedValueOnce(failed(new StorageFailure()))
  const again = await phone.open(null)
  expect(again.state).toMatchObject({ draft: null, failure: { name: 'StorageFailure' } })
  await again.load()
  expect(again.state.draft).toMatchObject({ name: 'Strength' })
})

/** The service makes the change, but its answer is lost. The next request for a program fails, too. */
function loseAnswer(method: string, path: string) {
  running.services.faults.order({ method, path, answer: 'lost' })
  running.services.faults.order({ method: 'GET', path: '*/Workouts/programs/*', answer: 'refused' })
}

it('recognises its own program after the answer to saving it was lost', async () => {
  const phone = await takePhone()
  const id = await aProgram(phone)
  const editor = await phone.open(id)
  editor.write({ description: 'Heavier' })
  loseAnswer('PUT', '*/Workouts/programs/*')
  expect(await editor.save()).toBeNull()
  // The saved program is recognised when the editor is opened again, and by another attempt to save it.
  expect((await phone.open(id)).state).toMatchObject({ isDirty: false, news: null })
  expect(await editor.save()).toBe(id)
})

it('creates one program from a draft, even if an answer is lost and the name is corrected', async () => {
  const phone = await takePhone()
  const editor = await phone.open(null)
  editor.write({ name: 'Strenght', scheduleType: 'Flexible' })
  const session = await aSession(phone, 'Upper body')
  editor.edit(() => [session])
  loseAnswer('POST', '*/Workouts/programs')
  expect(await editor.save()).toBeNull()
  editor.write({ name: 'Strength' })
  expect(await editor.save()).toEqual(expect.any(String))
  expect(await namesOf(phone)).toEqual(['Strength'])
})

const savedBefore = ['errors.draft_saved_before', 'workout.program.changes_saved']

it.each([
  { line: 'good', coach: 'leaves', drafts: 0, notices: ['workout.program.changes_saved'] },
  { line: 'good', coach: 'writes on', drafts: 1, notices: savedBefore },
  { line: 'dead', coach: 'leaves', drafts: 1, notices: savedBefore },
  { line: 'silent', coach: 'leaves', drafts: 1, notices: savedBefore },
])(
  'does not overwrite a new program after a lost answer, if its coach $coach and opens the draft again on a $line connection',
  async ({ line, coach: does, drafts, notices }) => {
    const phone = await takePhone()
    const editor = await phone.open(null)
    editor.write({ name: 'Strength, easy', scheduleType: 'Flexible' })
    const session = await aSession(phone, 'Upper body')
    editor.edit(() => [session])
    loseAnswer('POST', '*/Workouts/programs')
    expect([await editor.save(), editor.notices]).toEqual([null, ['errors.network.unanswered']])
    if (does === 'writes on') editor.write({ description: 'An hour of work' })
    await editor.keepForLater()
    editor.close()

    const { connectivity } = phone.device
    connectivity.setOnline(line !== 'dead')
    const { faults } = running.services
    // Listing the drafts sends one request, which stays unanswered. Opening the draft sends none, so it does not wait.
    if (line === 'silent')
      faults.order({ method: 'GET', path: '*/Workouts/programs/*', answer: 'silent', times: 1 })
    const kept = await phone.ask(ProgramDraftRepository, (all) => all.list(bodybuilding.id))
    expect(kept).toHaveLength(drafts)
    const next = await phone.open(null)
    expect(next.state.draft?.description).toBe(does === 'writes on' ? 'An hour of work' : '')
    connectivity.setOnline(true)
    next.write({ name: 'Strength, hard', scheduleType: 'Flexible' })
    next.edit(() => [session])
    const saved = (await next.save()) ?? (await next.save())
    expect([saved, next.notices]).toEqual([expect.any(String), notices])
    expect(await namesOf(phone)).toEqual(['Strength, hard', 'Strength, easy'])
  },
)

it('does not mistake a program for its copy, if the copy has never reached the service', async () => {
  const phone = await takePhone()
  const id = await aProgram(phone)
  const editor = await phone.open(id)
  editor.makeNew()
  running.services.faults.order({ method: 'POST', path: '*/Workouts/programs', answer: 'refused' })
  running.services.faults.order({ method: 'GET', path: '*/Workouts/programs/*', answer: 'refused' })
  expect(await editor.save()).toBeNull()
  expect(await phone.ask(ProgramDraftRepository, (all) => all.list(bodybuilding.id))).toHaveLength(1)
  expect(await editor.save()).not.toBe(id)
  expect(await namesOf(phone)).toEqual(['Strength', 'Strength'])
})

it('creates a new program from a draft whose program was deleted', async () => {
  const phone = await takePhone()
  const id = await aProgram(phone)
  const editor = await phone.open(id)
  editor.write({ description: 'Heavier' })
  await phone.ask(WorkoutProgramRepository, (programs) => programs.delete(id))
  expect(await editor.save()).toBeNull()
  expect(editor.state.news).toEqual({ kind: 'closed', reason: 'workout.program.deleted' })
  editor.makeNew()
  const saved = await editor.save()
  expect(saved).not.toBe(id)
  expect(saved).not.toBeNull()
})
