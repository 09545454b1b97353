import { Box, Divider } from '@mui/material'
import { Children, Fragment, type ReactNode } from 'react'
import { withAlpha } from '@/core/theme/colors'

/** Entries that belong together, with lines between them. */
export function SettingsMenuCard({ children }: { children: ReactNode }) {
  return (
    <Box
      sx={({ roles }) => ({
        padding: '8px 16px',
        border: `1px solid ${withAlpha(roles.outline, 0.08)}`,
        borderRadius: '20px',
        backgroundColor: roles.surface,
        boxShadow: `0 6px 20px ${withAlpha(roles.shadow, 0.04)}`,
      })}
    >
      {Children.toArray(children).map((child, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a line has no state, and the entries keep their own keys
        <Fragment key={index}>
          {index > 0 && <Divider sx={{ opacity: 0.5 }} />}
          {child}
        </Fragment>
      ))}
    </Box>
  )
}
