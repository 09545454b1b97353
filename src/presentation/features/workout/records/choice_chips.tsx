import CheckRounded from '@mui/icons-material/CheckRounded'
import { Chip } from '@mui/material'

interface ChoiceChipsProps<T> {
  values: readonly T[]
  selected: T
  labelOf: (value: T) => string
  onSelected: (value: T) => void
}

/** Chips of which one is selected. The element around them arranges them. */
export function ChoiceChips<T extends string>({
  values,
  selected,
  labelOf,
  onSelected,
}: ChoiceChipsProps<T>) {
  return values.map((value) => {
    const isSelected = value === selected
    return (
      <Chip
        key={value}
        label={labelOf(value)}
        icon={isSelected ? <CheckRounded /> : undefined}
        aria-pressed={isSelected}
        onClick={() => onSelected(value)}
      />
    )
  })
}
