import { expect, it } from 'vitest'
import { readAssignmentDetails, readAssignmentProgress } from './workout_assignment_dto'

const withRow = (row: object, block: object = {}) => ({
  Sessions: [7, { Id: 's1', sections: [{ blocks: [{ ...block, sets: [{ rows: [row] }] }] }] }],
})
const firstRow = (json: object) =>
  readAssignmentDetails(json).sessions[0]?.sections[0]?.blocks[0]?.sets[0]?.rows[0]

it('reads a program with field names in either case, and sorts its parts', () => {
  const assignment = readAssignmentDetails({
    status: ' Canceled ',
    canExecute: 'true',
    startDate: '2025-03-01',
    scheduleType: '',
    oneRepMaxes: { M1: 100, m1: 80 },
    sessions: [
      {
        id: 'late',
        orderIndex: 1,
        sections: [
          { id: 'b', orderIndex: '2' },
          { id: 'a', orderIndex: 1.9 },
        ],
      },
      { id: 'early', sections: {} },
    ],
  })
  expect(assignment).toMatchObject({
    status: 'cancelled',
    canExecute: false,
    startDate: new Date(2025, 2, 1),
    scheduleType: 'Flexible',
    basis: { oneRepMaxes: new Map(Object.entries({ M1: 100, m1: 80 })) },
    sessions: [
      { id: 'early', sections: [] },
      { id: 'late', sections: [{ id: 'a' }, { id: 'b' }] },
    ],
  })
  expect(firstRow(withRow({ loadType: 'FixedWeight', targetValue: 'many', notes: ' ' }))).toMatchObject({
    loadType: 'fixed',
    targetType: 'reps',
    targetValue: null,
    notes: null,
  })
})

it('reads a program with a file of an unknown type, and leaves out sessions with an invalid number of rounds', () => {
  const attachments = [
    { id: 'f1', fileType: 9 },
    { id: 'f2', fileType: 3, thumbnailSize: 'big' },
  ]
  expect(firstRow(withRow({ attachments }))?.attachments).toMatchObject([
    { id: 'f1', fileType: 'unknown' },
    { id: 'f2', fileType: 'video' },
  ])
  const [damaged] = withRow({}, { roundsCount: '3.5' }).Sessions.slice(1)
  const [endless] = withRow({}, { roundsCount: 2_000_000_000 }).Sessions.slice(1)
  const sessions = [
    { ...Object(damaged), name: 'Legs' },
    { id: 'arms' },
    { ...Object(endless), name: 'Back' },
  ]
  expect(readAssignmentDetails({ sessions })).toMatchObject({
    sessions: [{ id: 'arms' }],
    unreadableSessions: ['Legs', 'Back'],
  })
  expect(() => readAssignmentDetails({ oneRepMaxes: { m1: '100' } })).toThrow('oneRepMaxes')
})

it('reads an empty id of the next session as null', () => {
  const nextSessionId = '00000000-0000-0000-0000-000000000000'
  expect(readAssignmentProgress({ nextSessionId, targetReached: 'TRUE' })).toMatchObject({
    nextSessionId: null,
    targetReached: true,
    completionPercent: 0,
  })
})
