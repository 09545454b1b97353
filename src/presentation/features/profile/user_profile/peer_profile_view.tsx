import BlockRounded from '@mui/icons-material/BlockRounded'
import FlagOutlined from '@mui/icons-material/FlagOutlined'
import LockOpenRounded from '@mui/icons-material/LockOpenRounded'
import { Box } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { UserProfile } from '@/domain/profile/user_profile'
import { useCubitState } from '@/platform/state_holders/hooks'
import { PresenceView } from '@/presentation/shared/presence/presence_view'
import type { ProfileMediaCubit } from '../media/profile_media_cubit'
import { HeaderGallery } from './header/header_gallery'
import { HeaderMenu } from './header/header_menu'
import { ProfileInfoCard } from './info/profile_info_card'
import { ProfileFrame } from './profile_frame'
import type { UserProfileCubit } from './user_profile_cubit'

interface PeerProfileViewProps {
  cubit: UserProfileCubit
  createMedia: () => ProfileMediaCubit
  profile: UserProfile
  isBlocked: boolean
  onToggleBlock: () => void
  onOpenChat: () => void
  onReport: () => void
}

/** The profile of somebody else. */
export function PeerProfileView({
  cubit,
  createMedia,
  profile,
  isBlocked,
  onToggleBlock,
  onOpenChat,
  onReport,
}: PeerProfileViewProps) {
  const translate = useTranslate()
  const photoIndex = useCubitState(cubit, (state) => state.photoIndex)
  return (
    <ProfileFrame profile={profile} createMedia={createMedia}>
      <HeaderGallery
        userId={profile.userId}
        photos={profile.images}
        photoIndex={photoIndex}
        onSwiped={cubit.swipeToPhoto}
        menu={
          <HeaderMenu
            items={[
              { value: onReport, icon: FlagOutlined, label: translate.get('help.reportProfile') },
              {
                value: onToggleBlock,
                icon: isBlocked ? LockOpenRounded : BlockRounded,
                label: translate.get(isBlocked ? 'label.unblock' : 'label.block'),
                isDestructive: !isBlocked,
              },
            ]}
            onChosen={(run) => run()}
          />
        }
      />
      <ProfileInfoCard profile={profile} onOpenChat={onOpenChat} />
      <Box sx={{ display: 'grid', placeItems: 'center', minHeight: 48 }}>
        <PresenceView userId={profile.userId} />
      </Box>
    </ProfileFrame>
  )
}
