import { Box, Chip } from '@mui/material'
import {
  choiceRowHeight,
  HorizontalScrollIndicator,
} from '@/presentation/shared/layout/horizontal_scroll_indicator'

interface FilterChipsProps {
  /** What a screen reader calls the choice. */
  label: string
  /** Null stands for all. */
  values: readonly (string | null)[]
  selected: string | null
  nameOf: (value: string | null) => string
  /** Hears also of the one that is selected already. */
  onSelected: (value: string | null) => void
}

/** One of a few values, or all of them, in a row that scrolls to the side. */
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
