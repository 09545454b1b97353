import type { State } from '../../frame/state.ts'

/** The greatest weight that an athlete could lift once, as measured on one day. */
export interface OneRepMax {
  id: string
  athleteId: string
  categoryId: string
  movementId: string
  valueKg: number
  measuredAtUtc: string
  source: 'coach_reported' | 'athlete_reported'
}

export const oneRepMaxesIn = (state: State) => state.table<OneRepMax>('one_rep_maxes')

/** All measurements of an athlete in a sport, newest first. */
export const oneRepMaxesOf = (state: State, athleteId: string, categoryId: string): OneRepMax[] =>
  [...oneRepMaxesIn(state).values()]
    .filter((one) => one.athleteId === athleteId && one.categoryId === categoryId)
    .toSorted((one, other) => other.measuredAtUtc.localeCompare(one.measuredAtUtc))
