import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { UserProfile } from '@/domain/profile/user_profile'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { ProfileMediaCubit } from '../media/profile_media_cubit'
import { pickProfilePhoto } from '../photos/pick_profile_photo'
import { ProfileBioEditor, ProfileNameEditor, ProfileUserNameEditor } from './editors/profile_editors'
import { HeaderGallery } from './header/header_gallery'
import { HeaderMenu } from './header/header_menu'
import { ProfileInfoCard } from './info/profile_info_card'
import { ProfileFrame } from './profile_frame'
import type { UserProfileCubit } from './user_profile_cubit'

export interface OwnProfile {
  mobileNumber: string
  openInformation: () => void
}

interface OwnProfileViewProps {
  cubit: UserProfileCubit
  createMedia: () => ProfileMediaCubit
  profile: UserProfile
  own: OwnProfile
}

/** The profile of the account's own user, who can edit it here. */
export function OwnProfileView({ cubit, createMedia, profile, own }: OwnProfileViewProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const { photoIndex, pendingPhotos, isDeletingPhoto } = useCubitState(cubit)
  const shown = profile.images[photoIndex]

  const addPhoto = async () => {
    const photo = await pickProfilePhoto(navigator)
    if (photo) await cubit.addPhoto(photo)
  }
  const edit = (editor: ReactNode) => void navigator.push(() => editor)
  return (
    <ProfileFrame profile={profile} createMedia={createMedia}>
      <HeaderGallery
        userId={profile.userId}
        photos={profile.images}
        photoIndex={photoIndex}
        onSwiped={cubit.swipeToPhoto}
        own={{ pendingPhotos, isDeletingPhoto, onAddPhoto: addPhoto }}
        menu={
          shown && (
            <HeaderMenu
              items={[
                {
                  value: shown.fileId,
                  icon: DeleteOutlineRounded,
                  label: translate.get('profile.delete_photo'),
                  isDestructive: true,
                  isFinal: true,
                },
              ]}
              isBusy={isDeletingPhoto}
              onChosen={cubit.deletePhoto}
            />
          )
        }
      />
      <ProfileInfoCard
        profile={profile}
        own={{
          ...own,
          editName: () =>
            edit(<ProfileNameEditor initialValue={profile.name} save={(name) => cubit.update({ name })} />),
          editUserName: () =>
            edit(
              <ProfileUserNameEditor
                initialValue={profile.userName ?? ''}
                save={cubit.updateUserName}
                isAvailable={cubit.userNameIsAvailable}
              />,
            ),
          editBio: () =>
            edit(<ProfileBioEditor initialValue={profile.bio ?? ''} save={(bio) => cubit.update({ bio })} />),
        }}
      />
    </ProfileFrame>
  )
}
