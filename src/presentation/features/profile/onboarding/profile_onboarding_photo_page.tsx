import AddAPhotoOutlined from '@mui/icons-material/AddAPhotoOutlined'
import PhotoLibraryOutlined from '@mui/icons-material/PhotoLibraryOutlined'
import { Box, Button, type Theme, Typography } from '@mui/material'
import { useEffect, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { useBackRefusal, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useEffects, useOwned } from '@/platform/state_holders/hooks'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { useObjectUrl } from '@/presentation/shared/pictures/use_object_url'
import { ProgressiveProfileImage } from '@/presentation/shared/profile/photos/progressive_profile_image'
import { pickProfilePhoto } from '../photos/pick_profile_photo'
import { ProfilePhotoUploadPreview } from '../photos/profile_photo_upload_preview'
import type { UserProfileCubit } from '../user_profile/user_profile_cubit'
import type { ProfileOnboardingCubit } from './profile_onboarding_cubit'
import { ProfileOnboardingFrame } from './profile_onboarding_frame'

interface ProfileOnboardingPhotoPageProps {
  onboarding: ProfileOnboardingCubit
  createCubit: () => UserProfileCubit
}

/** The step for the profile photo. Asks before the user leaves it while a chosen photo is not uploaded yet. */
export function ProfileOnboardingPhotoPage({ onboarding, createCubit }: ProfileOnboardingPhotoPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const step = useCubitState(onboarding)
  const cubit = useOwned(createCubit)
  const { profile, isLoading, pendingPhotos } = useCubitState(cubit)
  /** The chosen photo, until it is in the profile or the user gives it up. */
  const [chosen, setChosen] = useState<Blob | null>(null)
  const [errorKey, setErrorKey] = useState<TextKey | null>(null)
  // Users who have cancelled an upload themselves need no message about it.
  useEffects(cubit, ({ messageKey }) => messageKey !== 'errors.network.cancelled' && setErrorKey(messageKey))
  useEffect(() => void cubit.load(), [cubit])
  const current = profile?.images[0]
  const isUploading = pendingPhotos.length > 0

  const upload = async (photo: Blob) => {
    setErrorKey(null)
    if (await cubit.addPhoto(photo, current?.fileId)) setChosen(null)
  }
  const choose = async () => {
    const photo = await pickProfilePhoto(navigator)
    if (!photo) return
    setChosen(photo)
    await upload(photo)
  }
  const retry = () => {
    if (step.errorKey) return onboarding.retry()
    if (chosen) return void upload(chosen)
    setErrorKey(null)
    void cubit.refresh()
  }
  const leave = async (to: 'next' | 'back') => {
    if (chosen) {
      const isSure = await ConfirmationDialog.show(navigator, {
        title: 'profile_onboarding.cancel_photo_title',
        message: 'profile_onboarding.cancel_photo_message',
        cancel: 'profile_onboarding.keep_uploading',
        confirm: 'profile_onboarding.cancel_photo_exit',
      })
      if (!isSure) return
      cubit.cancelUpload(chosen)
      setChosen(null)
    }
    void onboarding.goTo(to)
  }
  useBackRefusal(true, () => void leave('back'))
  return (
    <ProfileOnboardingFrame
      step="identity"
      busy={step.busy || isUploading}
      canLeaveWhileBusy={!step.busy}
      onPrimary={current && !chosen ? () => leave('next') : undefined}
      onBack={() => leave('back')}
      onSkip={() => leave('next')}
      errorKey={step.errorKey ?? errorKey}
      onRetry={retry}
    >
      <Box sx={columnStyle}>
        <Typography variant="headlineSmall" component="h2" sx={{ fontWeight: 700, textWrap: 'balance' }}>
          {translate.get('profile_onboarding.identity')}
        </Typography>
        <Typography variant="bodyMedium" sx={{ marginBottom: '12px', textWrap: 'balance' }}>
          {translate.get('profile_onboarding.identity_description')}
        </Typography>
        {!profile && isLoading ? (
          <PhotoSkeleton />
        ) : (
          <>
            <Box sx={ringStyle}>
              <ProfilePhotoUploadPreview size={192} isUploading={isUploading}>
                {chosen ? (
                  <ChosenPhoto photo={chosen} />
                ) : current && profile ? (
                  <ProgressiveProfileImage userId={profile.userId} image={current} />
                ) : (
                  <AddAPhotoOutlined color="primary" sx={{ fontSize: 64 }} />
                )}
              </ProfilePhotoUploadPreview>
            </Box>
            <Button
              variant="outlined"
              disabled={!profile || isUploading || step.busy}
              startIcon={<PhotoLibraryOutlined />}
              onClick={choose}
            >
              {translate.get(
                chosen || current ? 'profile_onboarding.change_photo' : 'profile_onboarding.choose_photo',
              )}
            </Button>
            <Typography variant="bodySmall">{translate.get('profile_onboarding.photo_optional')}</Typography>
          </>
        )}
      </Box>
    </ProfileOnboardingFrame>
  )
}

function ChosenPhoto({ photo }: { photo: Blob }) {
  const url = useObjectUrl(photo)
  return url && <img src={url} alt="" style={{ width: '100%', height: '100%', objectFit: 'cover' }} />
}

function PhotoSkeleton() {
  return (
    <AppShimmer>
      <Box sx={{ display: 'grid', justifyItems: 'center', gap: '20px' }}>
        <AppShimmerPlaceholder circle width={208} height={208} />
        <AppShimmerPlaceholder width={208} height={48} radius={14} />
      </Box>
    </AppShimmer>
  )
}

const columnStyle = {
  display: 'flex',
  flexDirection: 'column',
  alignItems: 'center',
  justifyContent: 'center',
  gap: '12px',
  maxWidth: 600,
  minHeight: '100%',
  marginInline: 'auto',
  padding: '24px',
  textAlign: 'center',
} as const

const ringStyle = ({ roles }: Theme) => ({
  margin: '8px',
  padding: '8px',
  borderRadius: '50%',
  backgroundColor: withAlpha(roles.primaryContainer, 0.3),
})
