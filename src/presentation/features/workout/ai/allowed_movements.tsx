/*
 * Shows a button for picking movements and, below it, the chosen ones as removable chips in one
 * folded card for each category. The selection comes in as a prop and is regrouped on each render,
 * and nothing is stored here. Picking and removing go out through callbacks, so the chips change
 * once the parent passes a new selection.
 */
import ChecklistRounded from '@mui/icons-material/ChecklistRounded'
import { Box, Button, Chip, Typography } from '@mui/material'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import type { WorkoutMovement, WorkoutMovementSelection } from '@/domain/workout/movements/workout_movement'
import { FoldedCard } from '@/presentation/shared/layout/folded_card'

interface AllowedMovementsProps {
  selection: WorkoutMovementSelection
  enabled: boolean
  onPick: () => void
  onRemove: (movementId: string) => void
}

/** The movements that the AI assistant may use in the program, grouped by category. */
export function AllowedMovements({ selection, enabled, onPick, onRemove }: AllowedMovementsProps) {
  const translate = useTranslate()
  const { movements, categoryNames } = selection
  // A `Map` iterates in insertion order, so the cards stand in the order in which their categories
  // first occur, and the chips keep the order of the selection. Squat (legs), press (chest), lunge
  // (legs) give a legs card with two chips, then a chest card with one.
  const groups = new Map<string, WorkoutMovement[]>()
  for (const movement of movements) {
    const group = groups.get(movement.movementCategoryId)
    if (group) group.push(movement)
    else groups.set(movement.movementCategoryId, [movement])
  }
  const titleOf = (categoryId: string, { length }: readonly WorkoutMovement[]) => {
    // Groups are formed by id, not by name, so two categories without a known name give two cards
    // that share this fallback label.
    const name = categoryNames.get(categoryId) ?? translate.get('workout.ai.other_category')
    return `${name} (${formatNumber(length, translate.language, { grouped: true })})`
  }
  return (
    <>
      <Button variant="outlined" disabled={!enabled} startIcon={<ChecklistRounded />} onClick={onPick}>
        {translate.get('workout.ai.add_movement', { count: movements.length })}
      </Button>
      {movements.length === 0 && (
        <Typography variant="bodyMedium">{translate.get('workout.ai.no_selection')}</Typography>
      )}
      {[...groups].map(([categoryId, group]) => (
        <FoldedCard key={categoryId} title={titleOf(categoryId, group)}>
          <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px', padding: '0 16px 16px' }}>
            {group.map(({ movementId, name }) => (
              <Chip
                key={movementId}
                label={name}
                title={name}
                disabled={!enabled}
                onDelete={() => onRemove(movementId)}
                sx={{ height: 'auto', minHeight: 40, '& .MuiChip-label': nameStyle }}
              />
            ))}
          </Box>
        </FoldedCard>
      ))}
    </>
  )
}

const nameStyle = atMostLines(2)
