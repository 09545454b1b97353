import AddRounded from '@mui/icons-material/AddRounded'
import ContentCopyRounded from '@mui/icons-material/ContentCopyRounded'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import EditOutlined from '@mui/icons-material/EditOutlined'
import LinkOffRounded from '@mui/icons-material/LinkOffRounded'
import SwapHorizRounded from '@mui/icons-material/SwapHorizRounded'
import { Box, Button, ButtonBase, IconButton } from '@mui/material'
import { memo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import { movementInRow, newPartId } from '@/domain/workout/programs/new_parts'
import {
  changePart,
  splitSet,
  withChildren,
  withCopy,
  withoutPart,
  withPart,
  withPartMoved,
} from '@/domain/workout/programs/program_edits'
import { programLimits } from '@/domain/workout/programs/program_limits'
import type { WorkoutSet, WorkoutSetRow } from '@/domain/workout/programs/program_tree'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { PrescribedRow } from '../shared/prescribed_row'
import { WorkoutSetCard, WorkoutSetCardRow } from '../shared/workout_set_card'
import { MoveButtons } from './part_card'
import { askForPrescription } from './row_dialog'

export type EditSets = (change: (sets: readonly WorkoutSet[]) => readonly WorkoutSet[]) => void

interface SetEditorProps {
  set: WorkoutSet
  isLast: boolean
  canDuplicate: boolean
  canSplit: boolean
  editSets: EditSets
  onDuplicate: (setId: string) => void
  pickMovement: () => Promise<WorkoutMovement | undefined>
}

/** Edits one set with its rows. Memoized, so that only the set that has changed renders again. */
export const SetEditor = memo(function SetEditor({
  set,
  isLast,
  canDuplicate,
  canSplit,
  editSets,
  onDuplicate,
  pickMovement,
}: SetEditorProps) {
  const translate = useTranslate()
  const { id, orderIndex: place, rows } = set
  const aimed = useAimedAt(place)
  const isFull = rows.length >= programLimits.children
  const editRows = (change: (rows: readonly WorkoutSetRow[]) => readonly WorkoutSetRow[]) =>
    editSets((sets) => changePart(sets, id, (one) => withChildren(one, 'rows', change(one.rows))))
  const addMovement = async () => {
    const movement = await pickMovement()
    if (!movement) return
    editRows((all) => {
      const last = all.at(-1)
      return last ? withPart(all, { ...last, ...movementInRow(movement), id: newPartId() }) : all
    })
  }
  return (
    <WorkoutSetCard
      title={translate.get('workout.program.set_name', { n: place + 1 })}
      actions={
        <>
          <MoveButtons
            isFirst={place === 0}
            isLast={isLast}
            onMove={(by) => editSets((sets) => withPartMoved(sets, id, by))}
          />
          <IconButton
            color="error"
            aria-label={translate.get('workout.program.delete_set')}
            ref={aimed}
            onClick={() => editSets((sets) => withoutPart(sets, id))}
          >
            <DeleteOutlineRounded sx={{ fontSize: 20 }} />
          </IconButton>
        </>
      }
      footer={
        <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'space-between' }}>
          <Button startIcon={<AddRounded />} disabled={isFull} onClick={addMovement}>
            {translate.get('workout.rows.add_movement')}
          </Button>
          {rows.length > 1 && (
            <Button
              startIcon={<LinkOffRounded />}
              disabled={!canSplit}
              onClick={() => editSets((sets) => splitSet(sets, id, newPartId))}
            >
              {translate.get('workout.rows.disconnect')}
            </Button>
          )}
          <Button
            startIcon={<ContentCopyRounded sx={{ fontSize: 18 }} />}
            disabled={!canDuplicate}
            onClick={() => onDuplicate(id)}
          >
            {translate.get('workout.program.duplicate_set')}
          </Button>
        </Box>
      }
    >
      {rows.map((row) => (
        <RowEditor
          key={row.id}
          row={row}
          total={rows.length}
          isFull={isFull}
          editRows={editRows}
          pickMovement={pickMovement}
        />
      ))}
    </WorkoutSetCard>
  )
})

interface RowEditorProps {
  row: WorkoutSetRow
  total: number
  isFull: boolean
  editRows: (change: (rows: readonly WorkoutSetRow[]) => readonly WorkoutSetRow[]) => void
  pickMovement: () => Promise<WorkoutMovement | undefined>
}

function RowEditor({ row, total, isFull, editRows, pickMovement }: RowEditorProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const { id, orderIndex: place } = row
  const aimed = useAimedAt(place)
  const change = (values: Partial<WorkoutSetRow>) =>
    editRows((rows) => changePart(rows, id, (one) => ({ ...one, ...values })))
  const prescribe = async () => {
    const prescribed = await askForPrescription(navigator, row)
    if (prescribed) editRows((rows) => changePart(rows, id, () => prescribed))
  }
  const changeMovement = async () => {
    const movement = await pickMovement()
    if (movement) change(movementInRow(movement))
  }
  return (
    <WorkoutSetCardRow isDense>
      <ButtonBase onClick={prescribe} sx={rowStyle}>
        <PrescribedRow
          isBrief
          row={row}
          place={place}
          total={total}
          trailing={<EditOutlined sx={{ fontSize: 18 }} />}
        />
      </ButtonBase>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center' }}>
        <Button
          startIcon={<ContentCopyRounded sx={{ fontSize: 18 }} />}
          disabled={isFull}
          onClick={() => editRows((rows) => withCopy(rows, id, (one) => ({ ...one, id: newPartId() })))}
          sx={{ minHeight: 48 }}
        >
          {translate.get('workout.rows.add')}
        </Button>
        <Box sx={{ display: 'flex' }}>
          <IconButton aria-label={translate.get('workout.rows.change_movement')} onClick={changeMovement}>
            <SwapHorizRounded sx={{ fontSize: 20 }} />
          </IconButton>
          {total > 1 && (
            <>
              <IconButton
                aria-label={translate.get('label.delete')}
                ref={aimed}
                onClick={() => editRows((rows) => withoutPart(rows, id))}
              >
                <DeleteOutlineRounded sx={{ fontSize: 20 }} />
              </IconButton>
              <MoveButtons
                isFirst={place === 0}
                isLast={place === total - 1}
                onMove={(by) => editRows((rows) => withPartMoved(rows, id, by))}
              />
            </>
          )}
        </Box>
      </Box>
    </WorkoutSetCardRow>
  )
}

const rowStyle = {
  display: 'block',
  width: '100%',
  padding: '10px',
  borderRadius: '12px',
  textAlign: 'left',
} as const
