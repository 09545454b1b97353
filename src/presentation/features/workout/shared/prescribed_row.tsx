import { Box, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { ResolvedLoad } from '@/domain/workout/programs/prescription'
import type { WorkoutSetRow } from '@/domain/workout/programs/program_tree'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { describePrescription } from './describe_prescription'
import { WorkoutTag } from './workout_tag'

interface PrescribedRowProps {
  row: WorkoutSetRow
  /** The row's place in the set, from 0. */
  place: number
  /** How many rows the set has. */
  total: number
  /** The load for one athlete, if the row gives it in percent. */
  load?: ResolvedLoad
  /** Only mentions that there are notes, instead of showing them. */
  isBrief?: boolean
  /** Shown after the movement's name. */
  trailing?: ReactNode
}

/** One movement of a set, with its target, load, effort, rest and notes. */
export function PrescribedRow({ row, place, total, load, isBrief = false, trailing }: PrescribedRowProps) {
  const translate = useTranslate()
  const restLabel = place === total - 1 ? 'workout.rows.rest_set' : 'workout.rows.rest_row'
  const described = isBrief ? row : { ...row, notes: null }
  return (
    <>
      <Box sx={{ display: 'flex', alignItems: 'start', gap: '8px' }}>
        <WrittenText variant="titleMedium" component="h4" sx={nameStyle}>
          {row.movementName}
        </WrittenText>
        {trailing}
      </Box>
      {total > 1 && (
        <Typography variant="bodySmall">
          {translate.get('workout.guided.current_row', { n: place + 1, total })}
        </Typography>
      )}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px', marginTop: '8px' }}>
        {describePrescription(translate, described, { load, restLabel }).map((text) => (
          <WorkoutTag key={text} text={text} maxWidth={null} />
        ))}
      </Box>
      {!isBrief && row.notes && (
        <WrittenText variant="bodyMedium" sx={notesStyle}>
          {row.notes}
        </WrittenText>
      )}
    </>
  )
}

const nameStyle = { flex: 1, minWidth: 0, fontWeight: 700 } as const
const notesStyle = { marginTop: '8px' } as const
