import type { Translate } from '@/core/texts/translate'
import type { WorkoutBlock, WorkoutSet, WorkoutSetRow } from '@/domain/workout/programs/program_tree'
import type { ProgramContent } from '@/domain/workout/programs/workout_program'

/** The samples, in the order in which they are shown. */
export const sampleIds = ['independent', 'superset', 'triset', 'drop', 'rest_pause', 'mixed'] as const

export type SampleId = (typeof sampleIds)[number]

interface SampleRow {
  movement: 'squat' | 'pushup' | 'row' | 'lunge' | 'calf' | 'curl' | 'press' | 'rope' | 'run'
  /** Repetitions, seconds or metres. */
  target: number
  targetType?: 'reps' | 'time' | 'distance'
  kilograms?: number
  /** In seconds. */
  rest?: number
}

interface SampleGroup {
  name: 'straight' | 'pyramid' | 'pair' | 'triple' | 'arms' | 'shoulders' | 'conditioning'
  rounds?: number
  restAfterRound?: number
  restAfterGroup?: number
  sets: Readonly<Record<string, readonly SampleRow[]>>
}

const squats = (target: number, kilograms: number): readonly SampleRow[] => [
  { movement: 'squat', target, kilograms, rest: 60 },
]

const samples: Readonly<Record<SampleId, readonly SampleGroup[]>> = {
  independent: [
    {
      name: 'straight',
      restAfterGroup: 90,
      sets: { 'straight-0': squats(10, 20), 'straight-1': squats(10, 20), 'straight-2': squats(10, 20) },
    },
    {
      name: 'pyramid',
      sets: { 'pyramid-0': squats(12, 20), 'pyramid-1': squats(10, 25), 'pyramid-2': squats(8, 30) },
    },
  ],
  superset: [
    {
      name: 'pair',
      rounds: 3,
      restAfterRound: 60,
      sets: {
        pair: [
          { movement: 'pushup', target: 10 },
          { movement: 'row', target: 12, kilograms: 20 },
        ],
      },
    },
  ],
  triset: [
    {
      name: 'triple',
      rounds: 3,
      restAfterRound: 60,
      sets: {
        triple: [
          { movement: 'squat', target: 10, kilograms: 20 },
          { movement: 'lunge', target: 10 },
          { movement: 'calf', target: 15 },
        ],
      },
    },
  ],
  drop: [
    {
      name: 'arms',
      sets: {
        drop: [
          { movement: 'curl', target: 10, kilograms: 20 },
          { movement: 'curl', target: 8, kilograms: 15 },
          { movement: 'curl', target: 6, kilograms: 10, rest: 90 },
        ],
      },
    },
  ],
  rest_pause: [
    {
      name: 'shoulders',
      sets: {
        'rest-pause': [
          { movement: 'press', target: 10, kilograms: 15, rest: 15 },
          { movement: 'press', target: 4, kilograms: 15, rest: 15 },
          { movement: 'press', target: 4, kilograms: 15, rest: 90 },
        ],
      },
    },
  ],
  mixed: [
    {
      name: 'conditioning',
      rounds: 2,
      restAfterRound: 60,
      sets: {
        mixed: [
          { movement: 'rope', target: 30, targetType: 'time', rest: 15 },
          { movement: 'run', target: 200, targetType: 'distance' },
        ],
      },
    },
  ],
}

/** Returns the sample as a program with one session, in the language of the texts. */
export function writeSample(id: SampleId, translate: Translate): ProgramContent {
  const section = {
    id: `sample:section:${id}`,
    orderIndex: 0,
    name: translate.get('workout.samples.section'),
    restAfterSectionSeconds: 0,
    blocks: samples[id].map((group, orderIndex) => writeGroup(group, orderIndex, translate)),
  }
  const session = {
    id: `sample:session:${id}`,
    orderIndex: 0,
    name: translate.get('workout.samples.session'),
    weekOffset: 0,
    dayOfWeek: null,
    scheduleType: 'Flexible',
    intervalDays: null,
    sections: [section],
  }
  return {
    name: translate.get(`workout.samples.${id}.title`),
    description: translate.get(`workout.samples.${id}.summary`),
    scheduleType: 'Flexible',
    repeatWeeks: null,
    intervalDays: null,
    rotationCount: null,
    sessions: [session],
  }
}

function writeGroup(group: SampleGroup, orderIndex: number, translate: Translate): WorkoutBlock {
  const { name, rounds = 1, restAfterRound = 0, restAfterGroup = 0, sets } = group
  return {
    id: `sample:group:${name}`,
    orderIndex,
    name: translate.get(`workout.samples.group.${name}`),
    roundsCount: rounds,
    restAfterRoundSeconds: restAfterRound,
    restAfterGroupSeconds: restAfterGroup,
    sets: Object.entries(sets).map(
      ([key, rows], place): WorkoutSet => ({
        id: `sample:set:${key}`,
        orderIndex: place,
        rows: rows.map((row, at) => writeRow(row, `sample:${key}:${at}`, at, translate)),
      }),
    ),
  }
}

function writeRow(
  { movement, target, targetType = 'reps', kilograms, rest = 0 }: SampleRow,
  id: string,
  orderIndex: number,
  translate: Translate,
): WorkoutSetRow {
  return {
    id,
    orderIndex,
    movementId: `sample:movement:${movement}`,
    movementName: translate.get(`workout.samples.movement.${movement}`),
    attachments: [],
    targetType,
    targetValue: target,
    targetRepMin: null,
    targetRepMax: null,
    loadType: kilograms === undefined ? 'none' : 'fixed',
    loadValue: kilograms ?? null,
    targetRpe: null,
    targetRir: null,
    restSeconds: rest,
    notes: null,
  }
}
