import { Box, ButtonBase, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { ProfileIdentity } from '@/presentation/shared/profile/identity/profile_identity'

interface PersonRowProps {
  userId: string
  isDeleted?: boolean
  /** Below the names, for example "Reported by". */
  subtitle?: string
  showWorkspace?: boolean
  /** The person's verified name, if the caller knows it already. */
  fullName?: string | null
  /** At the end of the row. */
  trailing?: ReactNode
  onOpen?: () => void
}

/** An athlete or a coach, with picture and names. */
export function PersonRow({
  userId,
  isDeleted,
  subtitle,
  showWorkspace,
  fullName,
  trailing,
  onOpen,
}: PersonRowProps) {
  return (
    <ProfileIdentity
      userId={userId}
      isDeleted={isDeleted}
      showWorkspace={showWorkspace}
      workspaceName={fullName || undefined}
      avatarSize={40}
      subtitle={subtitle && <Typography variant="bodySmall">{subtitle}</Typography>}
    >
      {(avatar, names) => {
        const content = (
          <>
            {avatar}
            <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>{names}</Box>
            {trailing}
          </>
        )
        return onOpen ? (
          <ButtonBase onClick={onOpen} sx={rowStyle}>
            {content}
          </ButtonBase>
        ) : (
          <Box sx={rowStyle}>{content}</Box>
        )
      }}
    </ProfileIdentity>
  )
}

const rowStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: '12px',
  width: '100%',
  padding: '8px',
  borderRadius: '16px',
} as const
