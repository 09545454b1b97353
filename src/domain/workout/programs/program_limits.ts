import { rowsOf, stageCount, type WorkoutProgramSession, writtenJson } from './program_tree'

/** The limits of the fitness service for one program. */
export const programLimits = {
  /** The program itself and all its sessions, sections, blocks, sets and rows. */
  parts: 2000,
  /** Sections in a session, blocks in a section, sets in a block, rows in a set. */
  children: 100,
  rounds: 100,
  stagesInSession: 10_000,
  bytes: 2 * 1024 * 1024,
} as const

/** How much of a limit a program uses up. */
export interface LimitUse {
  readonly limit: 'parts' | 'stagesInSession' | 'bytes'
  readonly used: number
}

export const isExceeded = ({ limit, used }: LimitUse): boolean => used > programLimits[limit]

/** The share of a limit from which on the coach is warned. */
const tight = 0.9

/** Returns which limit in `LimitUse` is closest, or exceeded most; null if less than 90 % of each of them is used. */
export function findTightLimit(sessions: readonly WorkoutProgramSession[]): LimitUse | null {
  const uses: LimitUse[] = [
    { limit: 'parts', used: countParts(sessions) },
    { limit: 'stagesInSession', used: sessions.reduce((most, one) => Math.max(most, stageCount(one)), 0) },
    { limit: 'bytes', used: countBytes(sessions) },
  ]
  const share = ({ limit, used }: LimitUse) => used / programLimits[limit]
  const [closest] = uses.toSorted((one, other) => share(other) - share(one))
  return closest && share(closest) >= tight ? closest : null
}

/** The program itself counts, too. */
function countParts(sessions: readonly WorkoutProgramSession[]): number {
  const sections = sessions.flatMap((session) => session.sections)
  const blocks = sections.flatMap((section) => section.blocks)
  const sets = blocks.flatMap((block) => block.sets)
  const rowCount = sets.reduce((sum, { rows }) => sum + rows.length, 0)
  return 1 + sessions.length + sections.length + blocks.length + sets.length + rowCount
}

/**
 * In characters, for all notes of a program. Only long notes can make it too large, so with shorter ones its bytes are
 * not counted.
 */
const manyNotes = 400_000

function countBytes(sessions: readonly WorkoutProgramSession[]): number {
  const notes = sessions.flatMap(rowsOf).reduce((sum, row) => sum + (row.notes?.length ?? 0), 0)
  return notes < manyNotes ? 0 : new TextEncoder().encode(writtenJson(sessions)).length
}

export function fitsProgramLimits(sessions: readonly WorkoutProgramSession[]): boolean {
  const sections = sessions.flatMap((session) => session.sections)
  const blocks = sections.flatMap((section) => section.blocks)
  const isShort = (children: readonly unknown[]) => children.length <= programLimits.children
  return (
    countParts(sessions) <= programLimits.parts &&
    sessions.every((session) => isShort(session.sections)) &&
    sections.every((section) => isShort(section.blocks)) &&
    blocks.every(({ sets }) => isShort(sets) && sets.every(({ rows }) => isShort(rows))) &&
    blocks.every(({ roundsCount }) => roundsCount >= 1 && roundsCount <= programLimits.rounds) &&
    sessions.every((session) => stageCount(session) <= programLimits.stagesInSession)
  )
}

/** Whether a text is within the limit of bytes in UTF-8, in which a Persian letter takes two. */
export function fitsProgramBytes(text: string): boolean {
  // No letter takes less than one byte, so a huge text need not be encoded.
  return text.length <= programLimits.bytes && new TextEncoder().encode(text).length <= programLimits.bytes
}

/** How many levels deep arrays and objects may be nested in a pasted text. */
export const deepestNesting = 32

/** Checks a pasted text before it is parsed as JSON. Returns the limit that it exceeds, or null. */
export function findFaultOfPastedProgram(text: string): 'size' | 'depth' | 'budget' | null {
  if (!fitsProgramBytes(text)) return 'size'
  let depth = 0
  let objects = 0
  // Strings are skipped as a whole, even unterminated ones, because brackets in them do not count.
  for (const [token] of text.matchAll(/"(?:[^"\\]+|\\.)*"?|[[\]{}]/gs)) {
    if (token === '[' || token === '{') {
      depth += 1
      if (depth > deepestNesting) return 'depth'
      if (token === '{') objects += 1
      if (objects > programLimits.parts) return 'budget'
    } else if (token === ']' || token === '}') depth -= 1
  }
  return null
}
