/*
 * Tests the cubit with a reader and a clipboard whose promises are settled by hand. A test starts
 * an action, may change the state while that action is pending, then calls `read` or `copy` with
 * the outcome and awaits the action. Copied texts and announced message keys are collected in
 * arrays that start empty for each test.
 */
import { beforeEach, expect, it } from 'vitest'
import { UnknownFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { WorkoutAiResult } from '@/domain/workout/ai/workout_ai_contract'
import { noAiWork } from '@/domain/workout/ai/workout_ai_work'
import type { WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import { WorkoutAiCubit } from './workout_ai_cubit'

const movement = (movementId: string, name = movementId): WorkoutMovement => ({
  movementId,
  name,
  createdByPersonId: 'coach',
  movementCategoryId: 'legs',
  attachments: [],
})
const schedule = { scheduleType: 'Flexible', intervalDays: null, repeatWeeks: null, rotationCount: null }
const draft = { name: 'Strength', description: '', sessions: [] }
const issues = [{ path: '$.name', code: 'text' }] as const

/**
 * `read` and `copy` are assigned when the cubit calls its tool, so the action must be started
 * before either is used. A further call replaces the resolver of the one before.
 */
let read: (answer: Result<WorkoutAiResult>) => void
let copy: (answer: Result<void>) => void
let copied: string[]
let notices: string[]
let cubit: WorkoutAiCubit

beforeEach(() => {
  copied = []
  notices = []
  cubit = new WorkoutAiCubit(schedule, noAiWork, {
    reader: { read: () => new Promise((resolve) => (read = resolve)) },
    clipboard: {
      copyToClipboard: (text) => {
        copied.push(text)
        return new Promise((resolve) => (copy = resolve))
      },
    },
  })
  cubit.effects.subscribe(({ messageKey }) => notices.push(messageKey))
})

const fillIn = () => {
  cubit.write({ request: 'Legs' })
  cubit.replaceSelection({ movements: [movement('squat')], categoryNames: new Map() })
}

// The second attempt stays in the phase `invalid`, so it announces nothing. `fillIn` returns the
// phase to `editing`, which is why the text of 4001 characters is announced again, with its own
// message.
it('copies a prompt only if the request is complete, and says only once what is missing', async () => {
  await cubit.copyPrompt()
  await cubit.copyPrompt()
  fillIn()
  cubit.write({ request: 'x'.repeat(4001) })
  await cubit.copyPrompt()
  expect(notices).toEqual(['workout.ai.error.input', 'workout.ai.brief_too_long'])

  cubit.write({ request: 'Legs' })
  const copying = cubit.copyPrompt()
  // The tool is called before the first `await` in `copyPrompt`, so the text is already here while
  // the promise is pending. The `s` flag lets `.` match line breaks, and `$` requires the quoted
  // request to come last.
  expect(copied).toEqual([expect.stringMatching(/"squat".*"Legs"$/s)])
  copy(success())
  await copying
  expect(notices.at(-1)).toBe('workout.ai.copied')
})

it('keeps the draft that was read from an answer until something is changed', async () => {
  cubit.write({ answer: '{}' })
  const reading = cubit.validate()
  // Changes are ignored while the answer is being read.
  cubit.write({ answer: 'late' })
  read(success({ draft, issues: [] }))
  await reading
  expect(cubit.state).toMatchObject({ phase: 'ready', draft, work: { answer: '{}' } })
  // The removal need not find the movement: outside the phase `working`, each revision drops the
  // draft.
  cubit.remove('squat')
  expect(cubit.state).toMatchObject({ phase: 'editing', draft: null })
})

it('does not bring back the faults of an answer that was changed while their report was copied', async () => {
  const reading = cubit.validate()
  read(success({ draft: null, issues }))
  await reading
  const failing = cubit.copyErrors('report')
  copy(failed(new UnknownFailure()))
  await failing
  expect(cubit.state).toMatchObject({ phase: 'failure', issues })

  const copying = cubit.copyErrors('report')
  // Copying the report does not enter `working`, so this change is accepted. It replaces the state
  // object, by which `copyErrors` notices that its faults are outdated.
  cubit.write({ answer: 'better' })
  copy(success())
  await copying
  expect(cubit.state).toMatchObject({ phase: 'editing', issues: [] })
})

it('lists a movement that was chosen twice only once: at its first place, with its latest name', () => {
  // Setting an existing key in a `Map` replaces the value but keeps the key's position, hence
  // `Deep squat` before `lunge`.
  const movements = [movement('squat'), movement('lunge'), movement('squat', 'Deep squat')]
  cubit.replaceSelection({ movements, categoryNames: new Map() })
  expect(cubit.state.work.movements.map(({ name }) => name)).toEqual(['Deep squat', 'lunge'])
})
