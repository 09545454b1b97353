/*
 * Feeds answers to `readWorkoutAiAnswer` and compares the draft or the list of faults. The answers
 * derive from one minimal valid program: helpers replace a part at some depth and rebuild the
 * levels around it, so that a case names only what it changes. Faults are compared as short
 * strings of path and code, in the order in which the reader finds them. The last tests use huge
 * texts to check the limits on time and on the size of the report.
 */
import { describe, expect, it } from 'vitest'
import type { WorkoutMovement } from '../movements/workout_movement'
import { programLimits } from '../programs/program_limits'
import { type ProgramSchedule, usedSchedule } from '../programs/program_schedule'
import { readWorkoutAiAnswer } from './read_workout_ai_answer'

const movement = (movementId: string, name: string): WorkoutMovement => ({
  movementId,
  name,
  createdByPersonId: 'coach',
  movementCategoryId: 'legs',
  attachments: [],
})
const movements = [movement('squat', 'Squat'), movement('lunge', 'Lunge')]

const flexible: ProgramSchedule = {
  scheduleType: 'Flexible',
  intervalDays: null,
  repeatWeeks: null,
  rotationCount: null,
}
/**
 * Only a weekly schedule makes the reader demand a `dayOfWeek`, so the session below, whose day is
 * null, is at fault under this one.
 */
const weekly = usedSchedule({ ...flexible, scheduleType: 'Weekly', repeatWeeks: 8 })
const interval = { ...flexible, scheduleType: 'Interval', intervalDays: 7, repeatWeeks: 8 }

/**
 * A valid row: 'reps' needs a positive `targetValue` and no range. Cases that change the type
 * usually have to change these values too.
 */
const row = {
  movementId: 'squat',
  targetType: 'reps',
  targetValue: 10,
  targetRepMin: null,
  targetRepMax: null,
  loadType: 'none',
  loadValue: null,
  targetRpe: null,
  targetRir: null,
  restSeconds: 60,
  notes: null,
}
const block = {
  name: null,
  roundsCount: 1,
  restAfterRoundSeconds: 0,
  restAfterGroupSeconds: 0,
  sets: [{ rows: [row] }],
}
const section = { name: 'Main', restAfterSectionSeconds: 0, blocks: [block] }
const session = { name: 'Day 1', weekOffset: 0, dayOfWeek: null, sections: [section] }
/**
 * The schedule's fields stand in the program itself and repeat `flexible`, the default schedule of
 * `read`, because the reader demands that both agree.
 */
const program = { schemaVersion: 1, name: 'Strength', description: '', ...flexible, sessions: [session] }

/**
 * The changes replace whole fields of the only session. `withBlock` and `withRow` build on this,
 * so `withRow({ notes: 'x' })` still gives a complete program.
 */
const withSession = (changes: object) => ({ ...program, sessions: [{ ...session, ...changes }] })
const withBlock = (changes: object) =>
  withSession({ sections: [{ ...section, blocks: [{ ...block, ...changes }] }] })
const withRow = (changes: object) => withBlock({ sets: [{ rows: [{ ...row, ...changes }] }] })
/**
 * `JSON.stringify` leaves out fields that are undefined, so the field is missing from the answer
 * instead of being null.
 */
const without = (field: string) => ({ ...program, [field]: undefined })

/**
 * A string is taken as the raw answer. This allows for broken JSON and for spellings such as 1.0,
 * which `JSON.stringify` would write as 1.
 */
const read = (answer: unknown, schedule = flexible) =>
  readWorkoutAiAnswer(typeof answer === 'string' ? answer : JSON.stringify(answer), { schedule, movements })

/** Returns the reported faults, with short names for the long paths to the only session, block and row. */
const faultsOf = (answer: unknown, schedule = flexible) =>
  read(answer, schedule).issues.map(({ path, code }) =>
    `${path} ${code}`
      .replace('$.sessions[0].sections[0].blocks[0].sets[0].rows[0]', 'row')
      .replace('$.sessions[0].sections[0].blocks[0]', 'block')
      .replace('$.sessions[0]', 'session'),
  )

it('turns an answer in a JSON fence into a draft with all its parts in order', () => {
  // The fraction 7.5 is allowed for a target value, though not for whole numbers such as
  // `roundsCount`.
  const first = { ...row, movementId: 'lunge', targetValue: 7.5, notes: ' slowly ' }
  const answer = {
    ...withBlock({ name: '  ', roundsCount: 3, sets: [{ rows: [first, row] }] }),
    name: ' Strength ',
  }
  // The fence is in upper case, has a space behind its language and ends its lines with \r\n. All
  // of these must be accepted, as must the white space around it.
  const { draft, issues } = read(`\n\`\`\`JSON \r\n${JSON.stringify(answer, null, 2)}\r\n\`\`\`  `)
  expect(issues).toEqual([])
  // `toMatchObject` ignores fields that are not listed, such as the ids that are newly made for
  // each part.
  expect(draft).toMatchObject({
    name: 'Strength',
    description: '',
    sessions: [
      {
        scheduleType: 'Flexible',
        sections: [
          {
            blocks: [
              {
                name: '',
                roundsCount: 3,
                sets: [
                  {
                    rows: [
                      { orderIndex: 0, movementName: 'Lunge', targetValue: 7.5, notes: 'slowly' },
                      { orderIndex: 1, movementName: 'Squat', targetValue: 10, notes: null },
                    ],
                  },
                ],
              },
            ],
          },
        ],
      },
    ],
  })
})

const json = JSON.stringify(program)
const many = (count: number, one: unknown) => Array.from({ length: count }, () => one)

describe('reports each fault with its path', () => {
  // Each case has a title, an answer, the expected faults and, if it is not `flexible`, the
  // requested schedule. A missing field gives two faults: 'required' from the check of the object,
  // then one from reading its value. In the last case 100 rounds of 100 rows make 10,000 stages,
  // which is still accepted, and the second set adds 100 more. The wrong block name is then not
  // reported.
  it.each<[string, unknown, string[], ProgramSchedule?]>([
    ['no JSON', 'Here is your program!', ['$ json']],
    ['an unfinished text', json.slice(0, -1), ['$ json']],
    ['two documents', `${json}${json}`, ['$ json']],
    ['a fence without its language', `\`\`\`\n${json}\n\`\`\``, ['$ json']],
    ['words behind the fence', `\`\`\`json\n${json}\n\`\`\`\nEnjoy!`, ['$ json']],
    ['a list', [program], ['$ object']],
    [
      'an unknown version',
      json.replace('"schemaVersion":1', '"schemaVersion":1.0'),
      ['$.schemaVersion version'],
    ],
    [
      'another schedule',
      program,
      ['$.scheduleType schedule', '$.intervalDays schedule', '$.repeatWeeks schedule'],
      interval,
    ],
    [
      'a fraction in place of a whole number',
      JSON.stringify({ ...program, ...interval }).replace('"intervalDays":7', '"intervalDays":7.0'),
      ['$.intervalDays schedule'],
      interval,
    ],
    [
      'an unknown schedule',
      { ...program, scheduleType: 'Monthly' },
      ['$ schedule'],
      { ...flexible, scheduleType: 'Monthly' },
    ],
    ['a missing text', without('description'), ['$.description required', '$.description text']],
    ['missing sessions', without('sessions'), ['$.sessions required', '$.sessions children']],
    ['an unknown field', '{"__proto__":{"name":"x"},'.concat(json.slice(1)), ['$.__proto__ unknown']],
    ['a session without a name', withSession({ name: ' ' }), ['session.name text']],
    ['a day outside of weeks', withSession({ dayOfWeek: 3 }), ['session.dayOfWeek schedule']],
    [
      'a day that does not exist',
      withSession({ dayOfWeek: 9 }),
      ['session.dayOfWeek integer', 'session.dayOfWeek schedule'],
    ],
    ['a week without a day', { ...program, ...weekly }, ['session.dayOfWeek integer'], weekly],
    ['no section', withSession({ sections: [null] }), ['session.sections[0] object']],
    ['no round', withBlock({ roundsCount: 0 }), ['block.roundsCount integer']],
    ['a movement that was not offered', withRow({ movementId: 'toString' }), ['row.movementId movement']],
    ['an unknown target', withRow({ targetType: 'toExhaustion' }), ['row.targetType enum']],
    ['no repetitions', withRow({ targetValue: 0 }), ['row.targetType target']],
    [
      'a target that is no number',
      withRow({ targetValue: '10' }),
      ['row.targetValue number', 'row.targetType target'],
    ],
    [
      'a range upside down',
      withRow({ targetType: 'repRange', targetValue: null, targetRepMin: 8, targetRepMax: 6 }),
      ['row.targetType target'],
    ],
    ['a target where there is none', withRow({ targetType: 'amrap' }), ['row.targetType target']],
    ['no percentage', withRow({ loadType: 'percentage1rm', loadValue: 0 }), ['row.loadValue percentage']],
    ['an endless load', json.replace('"loadValue":null', '"loadValue":1e999'), ['row.loadValue number']],
    ['an effort beyond the scale', withRow({ targetRpe: 10.5 }), ['row.targetRpe number']],
    ['a long note', withRow({ notes: 'x'.repeat(701) }), ['row.notes text']],
    [
      'too many stages, and nothing else',
      withBlock({ name: 7, roundsCount: 100, sets: [{ rows: many(100, row) }, { rows: [row] }] }),
      ['session stages'],
    ],
  ])('%s', (_, answer, faults, schedule) => {
    // The order counts: `toEqual` fails if the same faults come in a different order.
    expect(faultsOf(answer, schedule)).toEqual(faults)
  })

  // These lie just inside the rules. The quote and the 80 brackets in the note are text and must
  // not be taken for structure.
  it.each<[string, unknown]>([
    ['a load of zero', withRow({ loadType: 'fixed', loadValue: 0 })],
    ['as many repetitions as possible', withRow({ targetType: 'amrap', targetValue: null })],
    ['brackets in a text', withRow({ notes: `\\"${'[{'.repeat(40)}` })],
    ['the most stages', withBlock({ roundsCount: 100, sets: [{ rows: many(100, row) }] })],
  ])('accepts %s', (_, answer) => {
    expect(faultsOf(answer)).toEqual([])
  })
})

it('reports the first hundred faults', () => {
  // Each row has two faults, its movement and its load type, so the hundred rows have 200.
  const rows = many(100, { ...row, movementId: 'x', loadType: 'y' })
  const { issues } = read(withBlock({ sets: [{ rows }] }))
  expect(issues).toHaveLength(100)
  // Two faults a row put the hundredth on the row with index 49, at its second fault.
  expect(issues.at(-1)?.path).toMatch(/rows\[49\]\.loadType$/)
})

/** Each writes a text of nearly the largest accepted size, which a parser that backtracks could take hours to read. */
const hostile: [string, string, (size: number) => string][] = [
  ['a fence that never begins', '$ json', (size) => `\`\`\`json${'\n'.repeat(size)}`],
  ['white space', '$ json', (size) => `{${' \n'.repeat(size / 2)}`],
  ['an endless text', '$ json', (size) => `"${'a\\"'.repeat(size / 3)}`],
  ['an endless number', '$ object', (size) => '1'.repeat(size)],
  ['a list of everything', '$ object', (size) => `[${'1,'.repeat(size / 2)}1]`],
  ['nothing but fields', '$. unknown', (size) => `{${'"":1,'.repeat(size / 5)}"":1}`],
]

it.each(hostile)('reads a huge text in a short time: %s', (_, fault, write) => {
  // Only the first fault is compared, since an object of unknown fields also lacks the required
  // ones. The 100 spared characters leave room for what is written around the repeated part.
  expect(faultsOf(write(programLimits.bytes - 100))[0]).toBe(fault)
})

it('cuts the huge name of an unknown field', () => {
  // The name has 200,000 characters once its escapes are read: 100,000 times a letter and a line
  // break.
  const [{ path } = { path: '' }] = read(`{"${'a\\n'.repeat(100_000)}":1}`).issues
  // The first 100 characters are 50 pairs, and each line break among them becomes a space.
  expect(path).toBe(`$.${'a '.repeat(50)}…`)
})
