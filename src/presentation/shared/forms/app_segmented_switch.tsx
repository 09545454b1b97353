import { Box, Button, type SvgIcon } from '@mui/material'

interface AppSegmentedSwitchProps<T> {
  /** In the order in which they are shown. */
  values: readonly T[]
  selected: T
  labelOf: (value: T) => string
  iconOf?: (value: T) => typeof SvgIcon
  /** Called for each tap, even on the selected segment. */
  onChanged: (value: T) => void
  enabled?: boolean
}

/** Two or three equal segments, one of them selected. */
export function AppSegmentedSwitch<T extends string | number | boolean>({
  values,
  selected,
  labelOf,
  iconOf,
  onChanged,
  enabled = true,
}: AppSegmentedSwitchProps<T>) {
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        padding: '4px',
        borderRadius: '16px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      {values.map((value) => {
        const isSelected = value === selected
        const Icon = iconOf?.(value)
        return (
          <Button
            key={String(value)}
            variant="text"
            disabled={!enabled}
            startIcon={Icon && <Icon />}
            aria-pressed={isSelected}
            onClick={() => onChanged(value)}
            sx={({ roles }) => ({
              flex: '1 1 0',
              minWidth: 0,
              borderRadius: '12px',
              fontWeight: isSelected ? 600 : 400,
              color: isSelected ? roles.onPrimaryContainer : roles.onSurfaceVariant,
              backgroundColor: isSelected && enabled ? roles.primaryContainer : 'transparent',
              transition: 'background-color 180ms ease-out',
            })}
          >
            {labelOf(value)}
          </Button>
        )
      })}
    </Box>
  )
}
