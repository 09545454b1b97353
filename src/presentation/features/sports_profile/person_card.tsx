import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import { VisibleProfileView } from '@/presentation/shared/profile/refresh/profile_refresh_scope'

interface PersonCardProps {
  userId: string
  /** If the full name is known, it is shown instead of the name in the user's profile. */
  fullName?: string | null
  /** Shown if the user's name is unknown. */
  otherwise: string
  subtitle?: ReactNode
  /** Shown beside the part that a tap opens, for example with buttons. */
  trailing?: ReactNode
  onTap: () => void
}

/** A person in a list, whose sports profile opens with a tap. */
export function PersonCard({ userId, fullName, otherwise, subtitle, trailing, onTap }: PersonCardProps) {
  const translate = useTranslate()
  const { profile } = useProfile(userId)
  const known = profile?.isDeleted ? translate.get('label.account_deleted') : profile?.name.trim()
  return (
    <VisibleProfileView userId={userId} showWorkspaceName={false}>
      <Box
        sx={({ roles }) => ({
          display: 'flex',
          alignItems: 'center',
          borderRadius: '20px',
          backgroundColor: roles.surfaceContainer,
        })}
      >
        <ButtonBase onClick={onTap} sx={rowStyle}>
          <AvatarView userId={userId} size={52} />
          <Box sx={{ flex: 1, minWidth: 0 }}>
            <WrittenText component="div" variant="titleSmall" noWrap>
              {fullName || known || otherwise}
            </WrittenText>
            {subtitle && (
              <Typography component="div" variant="bodySmall" sx={{ textAlign: 'left' }}>
                {subtitle}
              </Typography>
            )}
          </Box>
          {!trailing && <ChevronRightRounded sx={mirroredIcon} />}
        </ButtonBase>
        {trailing}
      </Box>
    </VisibleProfileView>
  )
}

const rowStyle = {
  flex: 1,
  minWidth: 0,
  gap: '16px',
  padding: '12px 16px',
  borderRadius: '20px',
} as const
