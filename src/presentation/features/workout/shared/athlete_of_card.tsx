import { Box } from '@mui/material'
import { ProfileIdentity } from '@/presentation/shared/profile/identity/profile_identity'

interface AthleteOfCardProps {
  userId: string
  isDeleted?: boolean
}

/** The athlete on a card in a coach's list. */
export function AthleteOfCard(athlete: AthleteOfCardProps) {
  return (
    <ProfileIdentity {...athlete} showWorkspace avatarSize={32}>
      {(avatar, names) => (
        <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
          {avatar}
          {names}
        </Box>
      )}
    </ProfileIdentity>
  )
}
