import { Box, type SvgIcon } from '@mui/material'
import { useElementWidth } from '@/presentation/shared/layout/use_element_width'
import { AppChoiceTile } from './app_choice_tile'
import { AppFormField, type FormValue } from './app_form_field'

export interface AppChoiceOption<T> {
  /** Null means "no choice", such as a filter that lets everything through. */
  value: T | null
  label: string
  icon?: typeof SvgIcon
}

interface AppSingleChoiceGroupProps<T> extends Pick<FormValue<T | null>, 'validate'> {
  options: readonly AppChoiceOption<T>[]
  selected: T | null
  onSelected: (value: T | null) => void
  /**
   * Returns how many tiles stand side by side in a group of this width, in pixels. With 0 or 1, each tile has a row of
   * its own.
   */
  columnsFor: (width: number) => number
}

/** Lets the user choose one of several tiles, which have equal widths. */
export function AppSingleChoiceGroup<T extends string | number | boolean>({
  options,
  selected,
  onSelected,
  validate,
  columnsFor,
}: AppSingleChoiceGroupProps<T>) {
  const [group, width] = useElementWidth<HTMLDivElement>()
  const columns = Math.max(1, columnsFor(width))
  // Each tile is at least 5 rem wide. So there are fewer columns if the font is large.
  const tileWidth = `max(5rem, (100% - ${(columns - 1) * 8}px) / ${columns} - 0.5px)`
  return (
    <AppFormField value={selected} validate={validate}>
      <Box
        ref={group}
        sx={{
          display: 'grid',
          gap: '8px',
          gridTemplateColumns: `repeat(auto-fill, minmax(${tileWidth}, 1fr))`,
        }}
      >
        {options.map(({ value, label, icon }) => (
          <AppChoiceTile
            key={String(value)}
            label={label}
            icon={icon}
            selected={value === selected}
            onTap={() => onSelected(value)}
          />
        ))}
      </Box>
    </AppFormField>
  )
}
