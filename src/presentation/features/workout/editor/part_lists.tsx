import AddRounded from '@mui/icons-material/AddRounded'
import { Button, Stack, Typography } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { newBlock, newPartId, newSection, newSession } from '@/domain/workout/programs/new_parts'
import {
  changeSection,
  changeSession,
  copyBlock,
  copySection,
  copySession,
  withChildren,
  withCopy,
  withoutPart,
  withPart,
  withPartMoved,
} from '@/domain/workout/programs/program_edits'
import { programLimits } from '@/domain/workout/programs/program_limits'
import type {
  ProgramPart,
  WorkoutBlock,
  WorkoutProgramSession,
  WorkoutSection,
} from '@/domain/workout/programs/program_tree'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { LongList } from '@/presentation/shared/lists/long_list'
import { askForGroupName } from './ask_for_group_name'
import { describeBlock, describeSection, describeSession } from './describe_part'
import { EmptyLevel } from './empty_level'
import { PartCard } from './part_card'
import { askForSection, askForSession } from './part_dialog'
import type { EditSessions } from './program_editor_cubit'

interface Level {
  head: ReactNode
  /** The id of the part from which the coach has just come back. The list scrolls to it. */
  revealed: string | null
  edit: EditSessions
  onEnter: (...open: readonly string[]) => void
}

export function SessionList({
  sessions,
  isWeekly,
  edit,
  onEnter,
  ...level
}: Level & { sessions: readonly WorkoutProgramSession[]; isWeekly: boolean }) {
  const navigator = useNavigator()
  const save = (session: WorkoutProgramSession) => edit((all) => withPart(all, session))
  return (
    <PartList
      {...level}
      title="workout.program.sessions"
      addLabel="workout.program.add_session"
      parts={sessions}
      most={programLimits.parts}
      describe={(translate, session) => describeSession(translate, session, isWeekly)}
      copy={copySession}
      onChanged={edit}
      onOpen={onEnter}
      onAdd={async () => {
        const details = await askForSession(navigator, isWeekly)
        if (!details) return
        const session = newSession(details)
        save(session)
        onEnter(session.id)
      }}
      onEdit={async (session) => {
        const details = await askForSession(navigator, isWeekly, session)
        if (details) edit((all) => changeSession(all, session.id, (one) => ({ ...one, ...details })))
      }}
    />
  )
}

export function SectionList({
  session,
  edit,
  onEnter,
  ...level
}: Level & { session: WorkoutProgramSession }) {
  const navigator = useNavigator()
  const editSections = (change: (sections: readonly WorkoutSection[]) => readonly WorkoutSection[]) =>
    edit((all) =>
      changeSession(all, session.id, (one) => withChildren(one, 'sections', change(one.sections))),
    )
  return (
    <PartList
      {...level}
      title="workout.builder.sections"
      addLabel="workout.builder.add_section"
      parts={session.sections}
      describe={describeSection}
      copy={copySection}
      onChanged={editSections}
      onOpen={(id) => onEnter(session.id, id)}
      onAdd={async () => {
        const details = await askForSection(navigator)
        if (!details) return
        const section = newSection(details)
        editSections((sections) => withPart(sections, section))
        onEnter(session.id, section.id)
      }}
      onEdit={async (section) => {
        const details = await askForSection(navigator, section)
        if (!details) return
        edit((all) => changeSection(all, [session.id, section.id], (one) => ({ ...one, ...details })))
      }}
    />
  )
}

export function BlockList({
  session,
  section,
  edit,
  onEnter,
  ...level
}: Level & { session: WorkoutProgramSession; section: WorkoutSection }) {
  const navigator = useNavigator()
  const editBlocks = (change: (blocks: readonly WorkoutBlock[]) => readonly WorkoutBlock[]) =>
    edit((all) =>
      changeSection(all, [session.id, section.id], (one) => withChildren(one, 'blocks', change(one.blocks))),
    )
  const open = (id: string) => onEnter(session.id, section.id, id)
  return (
    <PartList
      {...level}
      title="workout.block.groups"
      addLabel="workout.block.add_group"
      parts={section.blocks}
      describe={describeBlock}
      copy={copyBlock}
      onChanged={editBlocks}
      onOpen={open}
      onAdd={async () => {
        const name = await askForGroupName(navigator)
        if (!name) return
        const block = newBlock(name)
        editBlocks((blocks) => withPart(blocks, block))
        open(block.id)
      }}
      onEdit={({ id }) => open(id)}
    />
  )
}

interface PartListProps<Part> extends Pick<Level, 'head' | 'revealed'> {
  title: TextKey
  addLabel: TextKey
  parts: readonly Part[]
  /** How many parts there may be. */
  most?: number
  describe: (translate: Translate, part: Part) => string[]
  copy: (part: Part, newId: () => string) => Part
  onChanged: (change: (parts: readonly Part[]) => readonly Part[]) => void
  onOpen: (id: string) => void
  onAdd: () => Promise<void>
  onEdit: (part: Part) => void
}

/** A list of sessions, sections or blocks, with everything that a coach can do with them. */
function PartList<Part extends ProgramPart & { name: string | null }>({
  head,
  revealed,
  title,
  addLabel,
  parts,
  most = programLimits.children,
  describe,
  copy,
  onChanged,
  onOpen,
  onAdd,
  onEdit,
}: PartListProps<Part>) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const [isAdding, setAdding] = useState(false)
  const [copied, setCopied] = useState<string | null>(null)
  const isFull = parts.length >= most

  const add = async () => {
    setAdding(true)
    await onAdd().finally(() => setAdding(false))
  }
  const remove = async ({ id }: Part) => {
    const isSure = await ConfirmationDialog.show(navigator, {
      title: 'label.delete',
      message: 'workout.builder.delete_body',
      confirm: 'label.delete',
      isDestructive: true,
    })
    if (isSure) onChanged((all) => withoutPart(all, id))
  }
  const duplicate = ({ id }: Part) => {
    const copyId = newPartId()
    onChanged((all) => withCopy(all, id, (part) => ({ ...copy(part, newPartId), id: copyId })))
    setCopied(copyId)
  }
  return (
    <LongList
      items={parts}
      keyOf={({ id }) => id}
      gap={12}
      maxWidth={880}
      revealed={copied ?? revealed}
      head={
        <>
          {head}
          <Stack spacing="12px">
            <Typography variant="titleMedium" component="h3" sx={{ fontWeight: 700 }}>
              {translate.get(title)}
            </Typography>
            <Button variant="filled" startIcon={<AddRounded />} disabled={isAdding || isFull} onClick={add}>
              {translate.get(addLabel)}
            </Button>
            {parts.length === 0 && <EmptyLevel text="workout.builder.empty" />}
          </Stack>
        </>
      }
    >
      {(part, place) => (
        <PartCard
          title={part.name ?? translate.get('workout.block.custom')}
          details={describe(translate, part)}
          place={place}
          isLast={place === parts.length - 1}
          canCopy={!isFull}
          onOpen={() => onOpen(part.id)}
          onEdit={() => onEdit(part)}
          onCopy={() => duplicate(part)}
          onMove={(by) => onChanged((all) => withPartMoved(all, part.id, by))}
          onDelete={() => remove(part)}
        />
      )}
    </LongList>
  )
}
