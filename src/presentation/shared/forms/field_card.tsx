import { Box, Typography } from '@mui/material'
import type { ReactNode, Ref } from 'react'
import { withAlpha } from '@/core/theme/colors'
import { lightDark } from '@/core/theme/light_dark'

interface FieldCardProps {
  ref?: Ref<HTMLDivElement>
  title: string
  children: ReactNode
}

const change = '320ms cubic-bezier(0.215, 0.61, 0.355, 1)'

/** The frame around the only field of a page. It is highlighted while the field has the focus. */
export function FieldCard({ ref, title, children }: FieldCardProps) {
  return (
    <Box
      ref={ref}
      sx={({ roles }) => {
        const shadow = lightDark(withAlpha(roles.shadow, 0.05), withAlpha(roles.shadow, 0.18))
        return {
          position: 'relative',
          isolation: 'isolate',
          padding: '20px',
          border: `1px solid ${withAlpha(roles.outlineVariant, 0.08)}`,
          borderRadius: '20px',
          boxShadow: `0 10px 16px ${shadow}`,
          transition: `border-color ${change}, box-shadow ${change}`,
          '&::before, &::after': {
            content: '""',
            position: 'absolute',
            zIndex: -1,
            inset: 0,
            borderRadius: '19px',
            transition: `opacity ${change}`,
          },
          '&::before': {
            backgroundImage: diagonal(
              lightDark('#fff', withAlpha(roles.surfaceContainerHighest, 0.45)),
              lightDark(roles.surfaceContainerLowest, withAlpha(roles.surfaceContainerHigh, 0.28)),
            ),
          },
          // Browsers do not animate gradients, so a second one lies over the first and fades in.
          '&::after': {
            opacity: 0,
            backgroundImage: diagonal(
              lightDark(withAlpha(roles.primaryContainer, 0.42), withAlpha(roles.primaryContainer, 0.22)),
              lightDark(withAlpha(roles.secondaryContainer, 0.24), withAlpha(roles.secondaryContainer, 0.16)),
              lightDark('#fff', withAlpha(roles.surfaceContainerHighest, 0.35)),
            ),
          },
          '&:focus-within': {
            borderColor: withAlpha(roles.primary, 0.12),
            boxShadow: `0 10px 30px 1px ${shadow}`,
            '&::after': { opacity: 1 },
          },
        }
      }}
    >
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '10px', marginBottom: '16px' }}>
        <Box
          sx={({ roles }) => ({
            width: 4,
            height: 20,
            borderRadius: '2px',
            backgroundImage: `linear-gradient(${roles.primary}, ${roles.secondary})`,
          })}
        />
        <Typography
          component="h2"
          variant="titleMedium"
          sx={({ roles }) => ({ flex: 1, fontWeight: 700, color: roles.onSurface })}
        >
          {title}
        </Typography>
      </Box>
      {children}
    </Box>
  )
}

/** From the top left to the bottom right, whatever the direction of the language. */
const diagonal = (...colors: string[]) => `linear-gradient(135deg, ${colors.join()})`
