import { Box, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'

interface StepContentProps {
  icon: typeof SvgIcon
  /** Uses the colours of errors, for a step that takes something away. */
  isWarning?: boolean
  /** Left out if the bar above already says the same. */
  title?: string
  /** Explains the title: a sentence, or the phone number or address that it is about. */
  description: ReactNode
  children: ReactNode
}

/** One step of a longer process: what it asks for, and the fields for the answer. */
export function StepContent({ icon, isWarning = false, title, description, children }: StepContentProps) {
  return (
    <Box sx={columnStyle}>
      <IconBadge
        icon={icon}
        size={96}
        iconSize={44}
        sx={({ roles }) => ({
          marginInline: 'auto',
          marginBottom: '24px',
          ...(isWarning && { backgroundColor: roles.errorContainer, color: roles.onErrorContainer }),
          // While the keyboard is open, the fields need the space.
          '@media (height < 600px)': { display: 'none' },
        })}
      />
      {title && (
        <Typography variant="headlineSmall" component="h2" sx={{ fontWeight: 700, textWrap: 'balance' }}>
          {title}
        </Typography>
      )}
      <Typography
        variant="bodyMedium"
        component="div"
        sx={({ roles }) => ({ marginTop: '8px', color: roles.onSurfaceVariant, textWrap: 'balance' })}
      >
        {description}
      </Typography>
      <Box sx={{ display: 'flex', flexDirection: 'column', gap: '16px', marginTop: '32px' }}>{children}</Box>
    </Box>
  )
}

const columnStyle = {
  display: 'flex',
  flexDirection: 'column',
  justifyContent: 'center',
  maxWidth: 648,
  minHeight: '100%',
  marginInline: 'auto',
  padding: '24px',
  textAlign: 'center',
} as const
