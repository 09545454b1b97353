import { Box, type SvgIcon, Typography } from '@mui/material'

interface InfoCardProps {
  icon: typeof SvgIcon
  title: string
  value: string
  /** The value is a phone number, which runs from left to right in every language. */
  isNumber?: boolean
}

/** Information about the current step of a phone number change. */
export function InfoCard({ icon: Icon, title, value, isNumber = false }: InfoCardProps) {
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        gap: '16px',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerHigh,
        textAlign: 'start',
      })}
    >
      <Icon color="primary" />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography variant="titleSmall" component="h3">
          {title}
        </Typography>
        <Typography
          variant="bodySmall"
          sx={({ roles }) => ({ marginTop: '4px', color: roles.onSurfaceVariant })}
        >
          {isNumber ? <bdi dir="ltr">{value}</bdi> : value}
        </Typography>
      </Box>
    </Box>
  )
}
