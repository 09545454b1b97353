import { ButtonBase, type SvgIcon, Typography } from '@mui/material'
import { ScaleDown } from '@/presentation/shared/layout/scale_down'

interface MetricTileProps {
  icon: typeof SvgIcon
  value: string
  label: string
  onOpen: () => void
}

/** A number. A tap opens the page with the details. */
export function MetricTile({ icon: Icon, value, label, onOpen }: MetricTileProps) {
  return (
    <ButtonBase
      onClick={onOpen}
      sx={({ roles }) => ({
        display: 'flex',
        flexDirection: 'column',
        alignItems: 'stretch',
        justifyContent: 'start',
        gap: '4px',
        minWidth: 0,
        padding: '12px',
        borderRadius: '16px',
        textAlign: 'left',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <Icon color="primary" sx={{ fontSize: 20 }} />
      <Typography variant="headlineSmall" component="span" sx={{ fontWeight: 800 }}>
        <ScaleDown>{value}</ScaleDown>
      </Typography>
      <Typography variant="labelMedium" component="span">
        {label}
      </Typography>
    </ButtonBase>
  )
}

/** Places the tiles side by side, or one below the other if the letters are too large for that. */
export const metricsStyle = {
  containerType: 'inline-size',
  '& > div': {
    display: 'grid',
    gap: '8px',
    gridTemplateColumns: 'repeat(3, minmax(0, 1fr))',
    '@container (width < 14.5rem)': { gridTemplateColumns: '1fr' },
  },
} as const
