import LockOpenRounded from '@mui/icons-material/LockOpenRounded'
import { Box, Button, ButtonBase, Typography } from '@mui/material'
import { useId } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { FrameWidget } from '@/presentation/shared/pictures/frame_widget'
import { useUserState } from '@/presentation/shared/presence/use_user_state'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'

interface BlockedUserTileProps {
  userId: string
  /** The index of the row in the list. */
  place: number
  onOpen: () => void
  onUnblock: () => void
}

export function BlockedUserTile({ userId, place, onOpen, onUnblock }: BlockedUserTileProps) {
  const translate = useTranslate()
  const { profile, isLoading } = useProfile(userId)
  const state = useUserState(userId)
  const id = useId()
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: '8px' }}>
      <ButtonBase
        onClick={onOpen}
        sx={{
          flex: '1 1 11rem',
          justifyContent: 'start',
          gap: '12px',
          minWidth: 0,
          padding: '8px 0',
          borderRadius: '12px',
          textAlign: 'start',
        }}
      >
        <FrameWidget size={44}>
          <AvatarView userId={userId} size={44} showPhoto={state !== null && !state.hasBlockedMe} />
        </FrameWidget>
        <Box component="span" sx={{ flex: 1, minWidth: 0 }}>
          <WrittenText id={`${id}name`} component="div" variant="titleSmall" noWrap>
            {isLoading ? '…' : profile?.name || translate.get('label.blocked_user')}
          </WrittenText>
          <Typography
            component="div"
            variant="bodySmall"
            sx={({ roles }) => ({ marginTop: '2px', color: roles.onSurfaceVariant })}
          >
            {translate.get('label.blocked')}
          </Typography>
        </Box>
      </ButtonBase>
      <Button
        ref={useAimedAt(place)}
        id={`${id}unblock`}
        // The accessible name includes the user's name. On screen, the position shows whom the button concerns.
        aria-labelledby={`${id}unblock ${id}name`}
        startIcon={<LockOpenRounded />}
        onClick={onUnblock}
      >
        {translate.get('label.unblock')}
      </Button>
    </Box>
  )
}
