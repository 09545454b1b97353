import type { TextKey } from '@/core/texts/text_table'
import type {
  WorkoutBlock,
  WorkoutProgramSession,
  WorkoutSection,
  WorkoutSet,
} from '@/domain/workout/programs/program_tree'

type PreviewContent =
  | { kind: 'session'; session: WorkoutProgramSession }
  | { kind: 'section'; session: WorkoutProgramSession; section: WorkoutSection }
  | { kind: 'block'; block: WorkoutBlock }
  | { kind: 'set'; set: WorkoutSet }
  /** Stands in a part that has no content. `text` says what is missing. */
  | { kind: 'empty'; text: TextKey }

/**
 * A line in the preview of a program. Sessions, sections and blocks look like nested frames, but each line draws its
 * own piece of the frames around it. So a virtualized list can show a few lines out of thousands.
 */
export type PreviewLine = PreviewContent & {
  readonly key: string
  /** The part's place in its parent, from 0. */
  readonly place: number
  /** The number of frames around the line: 1 in a session, 2 in a section, 3 in a block. */
  readonly depth: number
  /** The number of frames that end with the line, counted from the innermost. */
  ends: number
}

/** All lines of a program, from top to bottom. */
export function layOutPreview(sessions: readonly WorkoutProgramSession[]): PreviewLine[] {
  const lines: PreviewLine[] = []
  const add = (place: number, depth: number, content: PreviewContent) =>
    lines.push({ ...content, key: `${lines.length}`, place, depth, ends: 0 })
  const end = () => {
    const last = lines.at(-1)
    if (last) last.ends += 1
  }
  for (const [place, session] of sessions.entries()) {
    add(place, 1, { kind: 'session', session })
    if (session.sections.length === 0) add(0, 1, { kind: 'empty', text: 'workout.preview.empty_sections' })
    for (const [at, section] of session.sections.entries()) {
      add(at, 2, { kind: 'section', session, section })
      if (section.blocks.length === 0) add(0, 2, { kind: 'empty', text: 'workout.preview.empty_groups' })
      for (const [within, block] of section.blocks.entries()) {
        add(within, 3, { kind: 'block', block })
        if (block.sets.length === 0) add(0, 3, { kind: 'empty', text: 'workout.preview.empty_movements' })
        for (const [number, set] of block.sets.entries()) add(number, 3, { kind: 'set', set })
        end()
      }
      end()
    }
    end()
  }
  return lines
}
