import ChatBubbleOutlineRounded from '@mui/icons-material/ChatBubbleOutlineRounded'
import { Box, Button, ButtonBase, Card, Divider } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { ProfileIdentity } from '@/presentation/shared/profile/identity/profile_identity'

interface SportsWorkspaceProfileHeaderProps {
  userId: string
  isDeleted: boolean
  fullName: string | null
  bio: string | null
  onOpenProfile: () => void
  /** Absent on the viewer's own profile. */
  onMessage?: () => void
  /** The viewer's relationship to the user as coach or athlete, with buttons to change it. */
  actions: ReactNode
}

/** The head of a sports profile: who the user is, with buttons to contact them. */
export function SportsWorkspaceProfileHeader({
  userId,
  isDeleted,
  fullName,
  bio,
  onOpenProfile,
  onMessage,
  actions,
}: SportsWorkspaceProfileHeaderProps) {
  const translate = useTranslate()
  return (
    <Card component="section" sx={{ display: 'grid', margin: 0, padding: '20px 16px' }}>
      <ProfileIdentity
        userId={userId}
        isDeleted={isDeleted}
        avatarSize={88}
        nameVariant="titleLarge"
        isCentred
      >
        {(avatar, names) => (
          <Box sx={columnStyle}>
            {isDeleted ? (
              avatar
            ) : (
              <ButtonBase
                aria-label={translate.get('label.profile')}
                onClick={onOpenProfile}
                sx={{ borderRadius: '50%' }}
              >
                {avatar}
              </ButtonBase>
            )}
            <Box sx={{ maxWidth: '100%' }}>{names}</Box>
            {!isDeleted && (
              <>
                {fullName && (
                  <WrittenText variant="titleSmall" sx={mutedStyle}>
                    {fullName}
                  </WrittenText>
                )}
                {bio && (
                  <WrittenText variant="bodyMedium" sx={mutedStyle}>
                    {bio}
                  </WrittenText>
                )}
                {onMessage && (
                  <Button variant="filled" startIcon={<ChatBubbleOutlineRounded />} onClick={onMessage}>
                    {translate.get('label.message')}
                  </Button>
                )}
                {actions && (
                  <>
                    <Divider flexItem />
                    {actions}
                  </>
                )}
              </>
            )}
          </Box>
        )}
      </ProfileIdentity>
    </Card>
  )
}

const columnStyle = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  gap: '12px',
  width: '100%',
  maxWidth: 600,
  marginInline: 'auto',
  textAlign: 'center',
} as const

const mutedStyle = { color: 'text.secondary', textAlign: 'center', overflowWrap: 'anywhere' } as const
