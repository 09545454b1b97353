import { programLimits } from './program_limits'
import type {
  ProgramPart,
  WorkoutBlock,
  WorkoutProgramSession,
  WorkoutSection,
  WorkoutSet,
} from './program_tree'

/**
 * Edits of a program's tree. Each returns a new tree in which untouched parts are the same objects, so that a view
 * renders again only if its own branch has changed. Parts are found by their ids, because they may have moved while a
 * dialog or a picker was open. If a part no longer exists, most edits change nothing.
 */
type Sessions = readonly WorkoutProgramSession[]

export type SectionPath = readonly [session: string, section: string]
export type BlockPath = readonly [...SectionPath, block: string]

type Change<Part> = (part: Part) => Part

export function changeSession(
  sessions: Sessions,
  id: string,
  change: Change<WorkoutProgramSession>,
): Sessions {
  return changePart(sessions, id, change)
}

export function changeSection(
  sessions: Sessions,
  path: SectionPath,
  change: Change<WorkoutSection>,
): Sessions {
  const [session, id] = path
  return changePart(sessions, session, (parent) =>
    withChildren(parent, 'sections', changePart(parent.sections, id, change)),
  )
}

export function changeBlock(sessions: Sessions, path: BlockPath, change: Change<WorkoutBlock>): Sessions {
  const [session, section, id] = path
  return changeSection(sessions, [session, section], (parent) =>
    withChildren(parent, 'blocks', changePart(parent.blocks, id, change)),
  )
}

/** Replaces the part that has the same id, or adds the new part at the end if there is none. */
export function withPart<Part extends ProgramPart>(parts: readonly Part[], part: Part): readonly Part[] {
  const index = parts.findIndex(({ id }) => id === part.id)
  return numbered(index < 0 ? [...parts, part] : parts.with(index, part))
}

export function withoutPart<Part extends ProgramPart>(parts: readonly Part[], id: string): readonly Part[] {
  return numbered(parts.filter((part) => part.id !== id))
}

/** Moves a part one place up (-1) or down (1). Nothing changes if there is no place left in that direction. */
export function withPartMoved<Part extends ProgramPart>(
  parts: readonly Part[],
  id: string,
  by: -1 | 1,
): readonly Part[] {
  const from = parts.findIndex((part) => part.id === id)
  const [part, neighbour] = [parts[from], parts[from + by]]
  if (!part || !neighbour) return parts
  return numbered(parts.with(from, neighbour).with(from + by, part))
}

/** Sets `orderIndex` to each part's place in the list. Parts that have the right number stay the same objects. */
export function numbered<Part extends ProgramPart>(parts: readonly Part[]): readonly Part[] {
  return parts.map((part, orderIndex) => (part.orderIndex === orderIndex ? part : { ...part, orderIndex }))
}

export function canSplitSet(sets: readonly WorkoutSet[], id: string): boolean {
  const rowCount = sets.find((set) => set.id === id)?.rows.length ?? 0
  return rowCount > 1 && sets.length - 1 + rowCount <= programLimits.children
}

/** Makes each row of the set a set of its own. The first one keeps the set's id. */
export function splitSet(
  sets: readonly WorkoutSet[],
  id: string,
  newId: () => string,
): readonly WorkoutSet[] {
  if (!canSplitSet(sets, id)) throw new Error('The set cannot be split within the workout limits')
  const index = sets.findIndex((set) => set.id === id)
  const parts = sets[index]?.rows.map((row, place) => ({
    id: place === 0 ? id : newId(),
    orderIndex: place,
    rows: numbered([row]),
  }))
  return numbered(sets.toSpliced(index, 1, ...(parts ?? [])))
}

export function canDuplicateSet(sets: readonly WorkoutSet[], id: string): boolean {
  return sets.length < programLimits.children && sets.some((set) => set.id === id && set.rows.length > 0)
}

export function duplicateSet(
  sets: readonly WorkoutSet[],
  id: string,
  newId: () => string,
): readonly WorkoutSet[] {
  if (!canDuplicateSet(sets, id)) throw new Error('The set cannot be duplicated within the workout limits')
  return withCopy(sets, id, (set) => copySet(set, newId))
}

/** Inserts a copy after its original. Nothing changes if the original no longer exists. */
export function withCopy<Part extends ProgramPart>(
  parts: readonly Part[],
  id: string,
  copy: (part: Part) => Part,
): readonly Part[] {
  const index = parts.findIndex((part) => part.id === id)
  const original = parts[index]
  return original ? numbered(parts.toSpliced(index + 1, 0, copy(original))) : parts
}

// Copies get new ids, and so do all parts in them.

export const copySession = (session: WorkoutProgramSession, newId: () => string): WorkoutProgramSession => ({
  ...session,
  id: newId(),
  sections: session.sections.map((section) => copySection(section, newId)),
})

export const copySection = (section: WorkoutSection, newId: () => string): WorkoutSection => ({
  ...section,
  id: newId(),
  blocks: section.blocks.map((block) => copyBlock(block, newId)),
})

export const copyBlock = (block: WorkoutBlock, newId: () => string): WorkoutBlock => ({
  ...block,
  id: newId(),
  sets: block.sets.map((set) => copySet(set, newId)),
})

const copySet = (set: WorkoutSet, newId: () => string): WorkoutSet => ({
  ...set,
  id: newId(),
  rows: numbered(set.rows.map((row) => ({ ...row, id: newId() }))),
})

export function changePart<Part extends ProgramPart>(
  parts: readonly Part[],
  id: string,
  change: Change<Part>,
): readonly Part[] {
  const index = parts.findIndex((part) => part.id === id)
  const part = parts[index]
  if (!part) return parts
  const changed = change(part)
  return changed === part ? parts : parts.with(index, changed)
}

export function withChildren<Parent, Key extends keyof Parent>(
  parent: Parent,
  key: Key,
  children: Parent[Key],
): Parent {
  return parent[key] === children ? parent : { ...parent, [key]: children }
}
