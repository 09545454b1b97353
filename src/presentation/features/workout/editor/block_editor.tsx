/*
 * Shows the sets of one block as a long list, with the block's own fields above and the button for
 * a new set below. The block is not copied into state: every change goes up as a function through
 * `edit`, and the new block comes back as a property. Changes pass through layers, from `editSets`
 * for the list of sets to `change` for the block to `edit` for all sessions. Local state holds
 * only the set to reveal and the text typed for the rounds.
 */
import AddRounded from '@mui/icons-material/AddRounded'
import EditOutlined from '@mui/icons-material/EditOutlined'
import { Box, Button, IconButton, Stack, Typography } from '@mui/material'
import { type ReactNode, useCallback, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import { newPartId, newSet } from '@/domain/workout/programs/new_parts'
import { readWhole } from '@/domain/workout/programs/program_draft'
import {
  type BlockPath,
  canDuplicateSet,
  canSplitSet,
  changeBlock,
  duplicateSet,
  withChildren,
  withPart,
} from '@/domain/workout/programs/program_edits'
import { programLimits } from '@/domain/workout/programs/program_limits'
import type { WorkoutBlock, WorkoutSet } from '@/domain/workout/programs/program_tree'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { NumberField } from '@/presentation/shared/forms/number_field'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { LongList } from '@/presentation/shared/lists/long_list'
import { askForGroupName } from './ask_for_group_name'
import { DurationField } from './duration_field'
import { EmptyLevel } from './empty_level'
import type { EditSessions } from './program_editor_cubit'
import { type EditSets, SetEditor } from './set_editor'

interface BlockEditorProps {
  /**
   * Shown above the block's fields inside the list, so it scrolls with them.
   */
  head: ReactNode
  path: BlockPath
  block: WorkoutBlock
  edit: EditSessions
  /**
   * Gives undefined if no movement was chosen, and then nothing is added.
   */
  pickMovement: () => Promise<WorkoutMovement | undefined>
}

/** Edits one block: its name, its sets, the number of rounds, and the rests. */
export function BlockEditor({ head, path, block, edit, pickMovement }: BlockEditorProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  // The id of the set that was added or copied last. The list gets it as the item to reveal; null
  // means that nothing was added since the editor opened.
  const [added, setAdded] = useState<string | null>(null)
  const { sets } = block
  // Taken apart so that the callbacks depend on the ids and not on the array. A new array with the
  // same ids then leaves them unchanged.
  const [session, section, id] = path
  // Takes a function from the old block to the new one, not a finished block. A change made after
  // a dialog was open thus builds on the block that `edit` supplies, not on the one from the
  // render in which the dialog was opened.
  const change = useCallback(
    (next: (block: WorkoutBlock) => WorkoutBlock) =>
      edit((sessions) => changeBlock(sessions, [session, section, id], next)),
    [edit, session, section, id],
  )
  const editSets: EditSets = useCallback(
    (next) => change((one) => withChildren(one, 'sets', next(one.sets))),
    [change],
  )
  const duplicate = useCallback(
    (setId: string) => {
      // The id is created before the edit, because `setAdded` has to know it. The first id that
      // `duplicateSet` asks for is this one; the list is then empty, and further requests get new
      // ids.
      const copyId = newPartId()
      const ids = [copyId]
      editSets((all) => duplicateSet(all, setId, () => ids.pop() ?? newPartId()))
      setAdded(copyId)
    },
    [editSets],
  )
  const rename = async () => {
    const name = await askForGroupName(navigator, block.name ?? undefined)
    // Does nothing if the coach cancels, so the old name stays.
    if (name) change((one) => ({ ...one, name }))
  }
  const add = async () => {
    const movement = await pickMovement()
    if (!movement) return
    // Built outside the edit, so that the set in the block and the set to reveal have the same id.
    const set = newSet(movement)
    editSets((all) => withPart(all, set))
    setAdded(set.id)
  }
  // The limits are checked against the current sets at each render: the button is disabled once
  // the block has as many sets as a program allows, and each set is told whether it may be
  // duplicated or split.
  return (
    <LongList
      items={sets}
      keyOf={(set: WorkoutSet) => set.id}
      gap={12}
      maxWidth={880}
      revealed={added}
      head={
        <>
          {head}
          <Stack spacing="12px">
            <Box sx={{ display: 'flex', alignItems: 'center' }}>
              <WrittenText variant="titleLarge" component="h3" sx={nameStyle}>
                {block.name ?? translate.get('workout.block.custom')}
              </WrittenText>
              <IconButton aria-label={translate.get('workout.rows.group_name')} onClick={rename}>
                <EditOutlined />
              </IconButton>
            </Box>
            <Box sx={fieldsStyle}>
              <RoundsField
                rounds={block.roundsCount}
                onChanged={(roundsCount) => change((one) => ({ ...one, roundsCount }))}
              />
              <DurationField
                label="workout.block.rest_rounds"
                seconds={block.restAfterRoundSeconds}
                onChanged={(rest) => change((one) => ({ ...one, restAfterRoundSeconds: rest }))}
              />
              <DurationField
                label="workout.block.rest_after_group"
                seconds={block.restAfterGroupSeconds}
                onChanged={(rest) => change((one) => ({ ...one, restAfterGroupSeconds: rest }))}
              />
            </Box>
            <Typography variant="bodySmall">{translate.get('workout.rows.group_help')}</Typography>
            {sets.length === 0 && <EmptyLevel text="workout.editor.empty_exercises" />}
          </Stack>
        </>
      }
      foot={
        <Button
          variant="outlined"
          fullWidth
          startIcon={<AddRounded />}
          disabled={sets.length >= programLimits.children}
          onClick={add}
        >
          {translate.get('workout.program.add_set')}
        </Button>
      }
    >
      {(set, place) => (
        <SetEditor
          set={set}
          isLast={place === sets.length - 1}
          canDuplicate={canDuplicateSet(sets, set.id)}
          canSplit={canSplitSet(sets, set.id)}
          editSets={editSets}
          onDuplicate={duplicate}
          pickMovement={pickMovement}
        />
      )}
    </LongList>
  )
}

interface RoundsFieldProps {
  rounds: number
  onChanged: (rounds: number) => void
}

/** Keeps the text as it was typed. The block is changed only by a valid number of rounds. */
function RoundsField({ rounds, onChanged }: RoundsFieldProps) {
  const translate = useTranslate()
  // The property gives only the first text. Afterwards the field may hold text that is not valid
  // yet, while the block keeps the last valid number.
  const [text, setText] = useState(String(rounds))
  const type = (next: string) => {
    setText(next)
    // Text that cannot be read as a whole number becomes 0 and so fails the lower limit. It takes
    // the same path as a typed 0: the message appears and the block is left alone.
    const value = readWhole(next) ?? 0
    if (value >= 1 && value <= programLimits.rounds) onChanged(value)
    else SnackBarHelper.show(translate.get('workout.builder.invalid_value'), { type: 'error' })
  }
  return (
    <NumberField
      isWhole
      maxLength={3}
      label={translate.get('workout.block.rounds')}
      value={text}
      onChanged={type}
    />
  )
}

/**
 * Lets a long name without spaces break within its column, instead of pushing the edit button out
 * of the row.
 */
const nameStyle = { flex: 1, minWidth: 0, overflowWrap: 'anywhere' } as const
/**
 * Fits as many columns as have room for 10rem each. With 16px per rem, a width of 520px holds
 * three columns of about 165px, and 400px holds two. The inner `min` lets a column shrink when the
 * whole grid is narrower than 10rem, where it would overflow otherwise.
 */
const fieldsStyle = {
  display: 'grid',
  gridTemplateColumns: 'repeat(auto-fit, minmax(min(100%, 10rem), 1fr))',
  gap: '12px',
} as const
