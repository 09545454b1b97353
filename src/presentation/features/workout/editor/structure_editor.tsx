import { Stack } from '@mui/material'
import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import { BlockEditor } from './block_editor'
import { BlockList, SectionList, SessionList } from './part_lists'
import type { EditSessions } from './program_editor_cubit'
import { StepTitle } from './step_title'
import { Breadcrumbs, Siblings } from './structure_path'

interface StructureEditorProps {
  sessions: readonly WorkoutProgramSession[]
  isWeekly: boolean
  /** The ids of the session, section and block that are open. */
  open: readonly string[]
  onEnter: (...open: readonly string[]) => void
  edit: EditSessions
  pickMovement: () => Promise<WorkoutMovement | undefined>
}

/**
 * Edits a program's sessions, one level at a time: all sessions, the sections of one session, the blocks of one
 * section, or one block.
 */
export function StructureEditor({
  sessions,
  isWeekly,
  open,
  onEnter,
  edit,
  pickMovement,
}: StructureEditorProps) {
  const translate = useTranslate()
  const session = sessions.find(({ id }) => id === open[0])
  const section = session?.sections.find(({ id }) => id === open[1])
  const block = section?.blocks.find(({ id }) => id === open[2])
  const revealed = useWhereFrom(open)

  const names = [
    translate.get('workout.program.sessions'),
    session?.name,
    section?.name,
    block && (block.name ?? translate.get('workout.block.custom')),
  ].filter((name) => name !== undefined)
  const head = (
    <Stack spacing="8px" sx={{ paddingBottom: '12px' }}>
      <StepTitle step="sessions">
        {session && <Breadcrumbs names={names} onSelected={(level) => onEnter(...open.slice(0, level))} />}
      </StepTitle>
      <Siblings
        title="workout.program.sessions"
        unnamed="workout.preview.session"
        parts={sessions.map(({ id, name }) => ({ id, name }))}
        selectedId={session?.id}
        onEnter={onEnter}
      />
      {session && (
        <Siblings
          title="workout.builder.sections"
          unnamed="workout.preview.section"
          parts={session.sections.map(({ id, name }) => ({ id, name }))}
          selectedId={section?.id}
          within={[session.id]}
          onEnter={onEnter}
        />
      )}
      {session && section && (
        <Siblings
          title="workout.block.groups"
          unnamed="workout.block.custom"
          parts={section.blocks.map(({ id, name }) => ({ id, name }))}
          selectedId={block?.id}
          within={[session.id, section.id]}
          onEnter={onEnter}
        />
      )}
    </Stack>
  )
  const level = { head, revealed, edit, onEnter }
  // The keys give each part a list of its own, which does not take over the scroll position of another part.
  if (!session) return <SessionList {...level} sessions={sessions} isWeekly={isWeekly} />
  if (!section) return <SectionList key={session.id} {...level} session={session} />
  if (!block) return <BlockList key={section.id} {...level} session={session} section={section} />
  return (
    <BlockEditor
      key={block.id}
      head={head}
      path={[session.id, section.id, block.id]}
      block={block}
      edit={edit}
      pickMovement={pickMovement}
    />
  )
}

/** Returns the id of the part from which the coach has just gone back to the list around it; null if there is none. */
function useWhereFrom(open: readonly string[]): string | null {
  const last = useRef({ open, from: null as string | null })
  if (last.current.open !== open) {
    last.current = { open, from: last.current.open[open.length] ?? null }
  }
  return last.current.from
}
