import { stageCount, type WorkoutProgramSession } from './program_tree'

/** What the fitness service accepts of one program. */
export const programLimits = {
  /** Sessions, sections, blocks, sets and rows together, and the program itself. */
  parts: 2000,
  /** Sections in a session, blocks in a section, sets in a block, rows in a set. */
  children: 100,
  rounds: 100,
  stagesInSession: 10_000,
  bytes: 2 * 1024 * 1024,
} as const

export function fitsProgramLimits(sessions: readonly WorkoutProgramSession[]): boolean {
  const sections = sessions.flatMap((session) => session.sections)
  const blocks = sections.flatMap((section) => section.blocks)
  const sets = blocks.flatMap((block) => block.sets)
  const rowCount = sets.reduce((sum, { rows }) => sum + rows.length, 0)
  const parts = 1 + sessions.length + sections.length + blocks.length + sets.length + rowCount
  const isShort = (children: readonly unknown[]) => children.length <= programLimits.children
  return (
    parts <= programLimits.parts &&
    sessions.every((session) => isShort(session.sections)) &&
    sections.every((section) => isShort(section.blocks)) &&
    blocks.every((block) => isShort(block.sets)) &&
    sets.every((set) => isShort(set.rows)) &&
    blocks.every(({ roundsCount }) => roundsCount >= 1 && roundsCount <= programLimits.rounds) &&
    sessions.every((session) => stageCount(session) <= programLimits.stagesInSession)
  )
}

/** Whether a text is short enough in UTF-8, in which a Persian letter takes two bytes. */
export function fitsProgramBytes(text: string): boolean {
  // No letter takes less than one byte, so a huge text need not be encoded.
  return text.length <= programLimits.bytes && new TextEncoder().encode(text).length <= programLimits.bytes
}

const deepest = 32

/** What forbids decoding a pasted text as JSON, found without decoding it. */
export function findFaultOfPastedProgram(text: string): 'size' | 'depth' | 'budget' | null {
  if (!fitsProgramBytes(text)) return 'size'
  let depth = 0
  let objects = 0
  // Texts are skipped whole, also one that does not end: what stands in them is no structure.
  for (const [token] of text.matchAll(/"(?:[^"\\]+|\\.)*"?|[[\]{}]/gs)) {
    if (token === '[' || token === '{') {
      depth += 1
      if (depth > deepest) return 'depth'
      if (token === '{') objects += 1
      if (objects > programLimits.parts) return 'budget'
    } else if (token === ']' || token === '}') depth -= 1
  }
  return null
}
