import { Box, Stack, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'

interface ProfileNoticeProps {
  icon: typeof SvgIcon
  title: string
  description: string
  /** Buttons. */
  children: ReactNode
}

/** Shown in place of a profile that is not available. */
export function ProfileNotice({ icon, title, description, children }: ProfileNoticeProps) {
  const translate = useTranslate()
  return (
    <AppScaffold title={translate.get('label.profile')}>
      <Box sx={{ display: 'grid', placeItems: 'center', minHeight: '100%', padding: '24px' }}>
        <Stack
          spacing="12px"
          sx={{ alignItems: 'center', width: '100%', maxWidth: 600, textAlign: 'center' }}
        >
          <IconBadge icon={icon} size={88} iconSize={40} />
          <Typography component="h2" variant="titleLarge" sx={{ fontWeight: 700 }}>
            {title}
          </Typography>
          <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
            {description}
          </Typography>
          <Stack spacing="8px" sx={{ width: '100%', paddingTop: '12px' }}>
            {children}
          </Stack>
        </Stack>
      </Box>
    </AppScaffold>
  )
}
