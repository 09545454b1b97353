/*
 * Exercises the life of a draft: finding the first fault that prevents saving, opening a saved
 * program as a draft, comparing contents and rebasing on a newer state. The cases vary one valid
 * draft and one saved program built from it, so a result can be traced to the fields that a case
 * overrides.
 */
import { expect, it } from 'vitest'
import { newPartId } from './new_parts'
import {
  contentOf,
  draftOf,
  emptyDraft,
  findDraftFault,
  haveSameContent,
  type ProgramDraft,
  rebaseDraft,
} from './program_draft'
import { copySession } from './program_edits'
import { block, row, section, session, set } from './test/sample_program'
import type { WorkoutProgram } from './workout_program'

/**
 * Has one part on each level, down to a single row, so that it passes all checks for empty parts.
 */
const whole = session('s', section('a', {}, block('b', {}, set('x', row('r')))))
const draft: ProgramDraft = { ...emptyDraft, name: 'Strength', scheduleType: 'Flexible', sessions: [whole] }
const weekly = { scheduleType: 'Weekly', sessions: [{ ...whole, dayOfWeek: 1 }] }
const interval = { scheduleType: 'Interval', repeatWeeks: '4', intervalDays: '2' }

// Each case lists the changed fields, the end of the message key and the place. Without a place
// the fault belongs to the details; an empty one means the list of sessions, and "s/a" leads to
// section "a" of session "s". Where two fields are wrong, the earlier check wins, as with the name
// before the description. Numbers that the schedule type does not use are not checked, so "x" is
// accepted for a flexible one.
it.each<[Partial<ProgramDraft>, string | null, string?]>([
  [{}, null],
  [{ name: ' ' }, 'name_required'],
  [{ name: 'n'.repeat(50), description: 'd'.repeat(1000) }, null],
  [{ name: 'n'.repeat(51), description: 'd'.repeat(1001) }, 'name_too_long'],
  [{ description: 'd'.repeat(1001) }, 'description_too_long'],
  [{ scheduleType: '' }, 'schedule_required'],
  [{ intervalDays: 'x', repeatWeeks: '999', rotationCount: '' }, null],
  [{ ...weekly, repeatWeeks: '۵۲۰' }, null],
  [{ ...weekly, repeatWeeks: '521' }, 'repeat_weeks_invalid'],
  [{ ...weekly, repeatWeeks: '4 weeks' }, 'repeat_weeks_invalid'],
  [{ ...weekly, repeatWeeks: '8', sessions: [whole] }, 'session_day_required', ''],
  [{ ...interval, intervalDays: '0' }, 'interval_days_invalid'],
  [{ ...interval, intervalDays: '2147483647' }, null],
  [{ scheduleType: 'Rotating', rotationCount: '2147483648' }, 'rotation_count_invalid'],
  [{ sessions: [] }, 'sessions_required', ''],
  [{ sessions: [{ ...whole, name: '' }] }, 'session_name_required', ''],
  [{ sessions: [whole, session('t')] }, 'session_section_required', 't'],
  [{ sessions: [session('s', section('a', {}))] }, 'section_group_required', 's/a'],
  [{ sessions: [session('s', section('a', {}, block('b', {})))] }, 'group_movement_required', 's/a/b'],
  [
    { sessions: [session('s', section('a', {}, block('b', {}, set('x'))))] },
    'movement_set_required',
    's/a/b',
  ],
])('finds the fault that prevents saving a draft, and its place: %#', (values, message, place) => {
  const fault = findDraftFault({ ...draft, ...values })
  // A null message stays null here instead of becoming part of a key.
  expect(fault?.message ?? null).toBe(message && `workout.program.${message}`)
  if (fault) expect(fault.place).toEqual(place === undefined ? 'details' : place.split('/').filter(Boolean))
})

const program: WorkoutProgram = {
  ...contentOf(draft),
  repeatWeeks: 8,
  id: 'p',
  version: '3',
  categoryId: 'c',
  groupId: null,
  status: 'active',
  sessionCount: 1,
  assignmentCount: 0,
  isArchived: false,
  isLocked: false,
}

it('gives all parts new ids if the saved ones are not unique', () => {
  // Unique ids are kept, and even the array is the same one.
  expect(draftOf(program).sessions).toBe(program.sessions)
  // The same session twice repeats every id, so both are copied, including their nested parts.
  const twins = draftOf({ ...program, sessions: [whole, whole] }).sessions
  expect(twins[0]?.sections[0]?.id).not.toBe(twins[1]?.sections[0]?.id)
})

it('recognises saved content as the same, although its parts have new ids', () => {
  const saved = copySession(whole, newPartId)
  expect(haveSameContent(program, { ...program, name: 'Strength ', sessions: [saved] })).toBe(true)
  expect(haveSameContent(program, { ...program, description: 'Heavier' })).toBe(false)
  expect(haveSameContent(program, { ...program, sessions: [whole, whole] })).toBe(false)
})

it('rebases a draft without known contents if the program still has the same version', () => {
  // With no known hashes, only the equal version "3" lets the draft through. At version "4" it is
  // refused, as the rename exception needs a known hash, too.
  const kept = { ...draft, description: 'Heavier', program: { id: 'p', version: '3', name: '', known: [] } }
  expect(rebaseDraft(program, kept)).toMatchObject({ description: 'Heavier' })
  expect(rebaseDraft({ ...program, version: '4' }, kept)).toBeNull()
})
