import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, Card, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { WrittenText } from '@/presentation/shared/layout/written_text'

export function ProfileSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Card component="section" sx={{ margin: 0, padding: '16px' }}>
      <Typography component="h2" variant="titleMedium" sx={{ marginBottom: '4px', fontWeight: 700 }}>
        {title}
      </Typography>
      {children}
    </Card>
  )
}

interface InfoRowProps {
  icon: typeof SvgIcon
  title: string
  value?: string
  trailing?: ReactNode
  /** Opens a page with more details. */
  onTap?: () => void
}

export function InfoRow({ icon: Icon, title, value, trailing, onTap }: InfoRowProps) {
  const content = (
    <>
      <Icon sx={({ roles }) => ({ color: roles.primary })} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <WrittenText component="div" variant="bodyLarge" sx={textStyle}>
          {title}
        </WrittenText>
        {value && (
          <WrittenText
            component="div"
            variant="bodyMedium"
            sx={({ roles }) => ({ ...textStyle, color: roles.onSurfaceVariant })}
          >
            {value}
          </WrittenText>
        )}
      </Box>
      {trailing}
      {onTap && <ChevronRightRounded sx={mirroredIcon} />}
    </>
  )
  return onTap ? (
    <ButtonBase onClick={onTap} sx={rowStyle}>
      {content}
    </ButtonBase>
  ) : (
    <Box sx={rowStyle}>{content}</Box>
  )
}

const textStyle = { overflowWrap: 'anywhere' } as const

const rowStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: '16px',
  width: '100%',
  minHeight: 48,
  padding: '8px 0',
  borderRadius: '12px',
} as const
