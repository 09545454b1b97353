import { Box, type SvgIcon, Typography } from '@mui/material'

/** A short text with an icon: an explanation of the page, or an error. */
export function InfoNotice({ icon: Icon, text }: { icon: typeof SvgIcon; text: string }) {
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        gap: '12px',
        padding: '16px',
        borderRadius: '16px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <Icon color="primary" sx={{ fontSize: 20 }} />
      <Typography variant="bodyMedium">{text}</Typography>
    </Box>
  )
}
