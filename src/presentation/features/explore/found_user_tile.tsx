import { ListItemButton } from '@mui/material'
import { hidesPhoto } from '@/domain/presence/user_state'
import { useAccountId } from '@/presentation/shared/account/use_account_id'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { useFreshUserState } from '@/presentation/shared/presence/use_fresh_user_state'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'

/**
 * A user who was found by name. The photo is hidden if one of the two has blocked the other, if the user is deleted, or
 * if that is not known yet.
 */
export function FoundUserTile({ userId, onTap }: { userId: string; onTap: (userId: string) => void }) {
  const { profile, isLoading } = useProfile(userId)
  const state = useFreshUserState(userId)
  const isOwn = userId === useAccountId()
  return (
    <ListItemButton onClick={() => onTap(userId)} sx={{ gap: '16px', margin: '8px' }}>
      <AvatarView userId={userId} size={48} showPhoto={isOwn || (state !== null && !hidesPhoto(state))} />
      <WrittenText component="span" variant="titleMedium" noWrap sx={{ flex: 1 }}>
        {isLoading ? '…' : profile?.name || '-'}
      </WrittenText>
    </ListItemButton>
  )
}
