import AddAPhotoOutlined from '@mui/icons-material/AddAPhotoOutlined'
import ArrowBackRounded from '@mui/icons-material/ArrowBackRounded'
import { Box, IconButton } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { shadow } from '@/core/theme/elevation'
import type { ProfileImage } from '@/domain/profile/user_profile'
import { useClose } from '@/platform/navigation/navigator_view'
import { guidePage, guideStep } from '@/presentation/shared/guide/guide_marks'
import type { ProfileState } from '../user_profile_cubit'
import { PendingPhotos } from './pending_photos'
import { PhotoPager } from './photo_pager'
import { RoundButton } from './round_button'

interface HeaderGalleryProps {
  userId: string
  photos: readonly ProfileImage[]
  photoIndex: number
  onSwiped: (index: number) => void
  /** Only on the user's own profile. */
  own?: Pick<ProfileState, 'pendingPhotos' | 'isDeletingPhoto'> & { onAddPhoto: () => void }
  /** The menu button, at the end of the top row. */
  menu: ReactNode
}

/** The photos of a profile. On the user's own profile, there is also a button to add photos. */
export function HeaderGallery({ userId, photos, photoIndex, onSwiped, own, menu }: HeaderGalleryProps) {
  const translate = useTranslate()
  const close = useClose()
  return (
    <Box sx={{ position: 'relative', height: headerHeight }}>
      <PhotoPager userId={userId} photos={photos} index={photoIndex} onSwiped={onSwiped} />
      <Box sx={topStyle}>
        <RoundButton
          icon={ArrowBackRounded}
          label={translate.get('label.back')}
          isDirected
          onTap={() => close()}
        />
        {menu}
      </Box>
      {own && (
        <LeftToRight>
          <Box
            {...guidePage('profile', { isReady: own.pendingPhotos.length === 0 && !own.isDeletingPhoto })}
            sx={photoRowStyle}
          >
            <IconButton
              {...guideStep('profile.avatar')}
              aria-label={translate.get('profile_onboarding.choose_photo')}
              disabled={own.isDeletingPhoto}
              onClick={own.onAddPhoto}
              sx={({ roles }) => ({
                backgroundColor: roles.surface,
                color: roles.onSurface,
                boxShadow: shadow(2),
                '&:hover, &.Mui-disabled': { backgroundColor: roles.surface },
              })}
            >
              <AddAPhotoOutlined />
            </IconButton>
            <PendingPhotos photos={own.pendingPhotos} />
          </Box>
        </LeftToRight>
      )}
    </Box>
  )
}

/** As high as the page is wide, but low enough to leave some of the content below visible. */
export const headerHeight = 'min(100cqw, max(128px, 100cqh - 56px), 480px)'

const photoRowStyle = {
  position: 'absolute',
  left: 8,
  right: 8,
  bottom: 16,
  display: 'flex',
  alignItems: 'center',
  gap: '8px',
} as const

const topStyle = {
  position: 'absolute',
  top: 8,
  left: 8,
  right: 8,
  display: 'flex',
  justifyContent: 'space-between',
  alignItems: 'start',
  // Without a height, the row does not cover the photo: taps between the buttons reach it.
  height: 0,
} as const
