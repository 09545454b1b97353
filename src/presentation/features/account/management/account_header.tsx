/*
 * Draws a card with the avatar next to two lines of text. The name comes from the observed
 * profile, while the number is passed in by the caller and shown unchanged.
 */
import { Box, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'

/** Shows the avatar, the name and the phone number of the account. */
export function AccountHeader({ userId, mobileNumber }: { userId: string; mobileNumber: string }) {
  const translate = useTranslate()
  // A null profile and an empty name both fall back to the general account label, because `||`
  // also skips ''.
  const { profile } = useProfile(userId)
  // `minWidth: 0` lets the text column shrink, so that `noWrap` can cut a long name.
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '16px',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainer,
      })}
    >
      <AvatarView userId={userId} size={56} />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <WrittenText component="h2" variant="titleMedium" noWrap sx={{ fontWeight: 600 }}>
          {profile?.name || translate.get('label.account')}
        </WrittenText>
        <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          <bdi dir="ltr">{mobileNumber}</bdi>
        </Typography>
      </Box>
    </Box>
  )
}
