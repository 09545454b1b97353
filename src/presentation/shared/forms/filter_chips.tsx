import { Box, Chip } from '@mui/material'
import {
  choiceRowHeight,
  HorizontalScrollIndicator,
} from '@/presentation/shared/layout/horizontal_scroll_indicator'

interface FilterChipsProps {
  /** What a screen reader calls the group. */
  label: string
  /** Null means "all". */
  values: readonly (string | null)[]
  selected: string | null
  nameOf: (value: string | null) => string
  /** Called even for the value that is already selected. */
  onSelected: (value: string | null) => void
}

/** Lets the user choose one of a few values, or all of them, in a row that scrolls sideways. */
export function FilterChips({ label, values, selected, nameOf, onSelected }: FilterChipsProps) {
  return (
    <Box role="group" aria-label={label} sx={{ height: choiceRowHeight }}>
      <HorizontalScrollIndicator>
        <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px', height: '100%' }}>
          {values.map((value) => (
            <Chip
              key={value}
              label={nameOf(value)}
              aria-pressed={value === selected}
              onClick={() => onSelected(value)}
            />
          ))}
        </Box>
      </HorizontalScrollIndicator>
    </Box>
  )
}
