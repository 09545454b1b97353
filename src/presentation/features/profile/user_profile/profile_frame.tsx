import { Box } from '@mui/material'
import { type ReactNode, useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { UserProfile } from '@/domain/profile/user_profile'
import { namePage } from '@/platform/navigation/focus_of_page'
import { useOwned } from '@/platform/state_holders/hooks'
import { VisuallyHidden } from '@/presentation/shared/layout/visually_hidden'
import type { ProfileMediaCubit } from '../media/profile_media_cubit'
import { ProfileMediaTabs } from '../media/profile_media_tabs'

interface ProfileFrameProps {
  profile: Pick<UserProfile, 'name' | 'isDeleted'>
  createMedia: () => ProfileMediaCubit
  /** The content above the tabs with pictures, videos and voice messages. It scrolls together with them. */
  children: ReactNode
}

/** The page of a profile, with the media tabs below its content. */
export function ProfileFrame({ profile, createMedia, children }: ProfileFrameProps) {
  const translate = useTranslate()
  const scroller = useRef<HTMLDivElement>(null)
  const media = useOwned(createMedia)
  return (
    <Box
      component="main"
      sx={({ roles }) => ({
        height: '100%',
        paddingTop: 'env(safe-area-inset-top)',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      {/* The height of the photos is calculated from the size of this container. */}
      <Box
        ref={scroller}
        sx={{ height: '100%', overflowY: 'auto', overflowAnchor: 'none', containerType: 'size' }}
      >
        <VisuallyHidden ref={namePage} component="h1">
          {profile.isDeleted ? translate.get('label.account_deleted') : profile.name}
        </VisuallyHidden>
        <div>{children}</div>
        <ProfileMediaTabs cubit={media} scroller={scroller} />
      </Box>
    </Box>
  )
}
