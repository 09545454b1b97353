import { useEffect, useMemo, useRef } from 'react'
import { publicImageSize } from '@/domain/entities/files/public_image'
import { newestImage, type UserProfile } from '@/domain/entities/profile/user_profile'
import { useBlocState } from '@/platform/bloc/hooks'
import { useFileUrl } from '@/platform/files/use_file_url'
import { useService } from '@/platform/service_locator/use_service'
import { AvatarBloc, AvatarLoadRequested, avatarKey } from './avatar_bloc'

/** The address of the user's newest photo for a square of so many pixels; null without one, and until it is here. */
export function useAvatarImage(profile: UserProfile | null, side: number): string | null {
  const avatars = useService(AvatarBloc)
  const userId = profile?.userId
  const fileId = profile && newestImage(profile)?.fileId
  const size = publicImageSize(side, devicePixelRatio)
  const photo = useMemo(
    () => (userId && fileId ? new AvatarLoadRequested(userId, fileId, size) : null),
    [userId, fileId, size],
  )
  const loaded = useBlocState(avatars, ({ imageCache }) => photo && imageCache.get(avatarKey(photo))) ?? null
  // The cache is short: what this view has shown stays here when it has left the cache.
  const shown = useRef({ photo, path: loaded })
  if (loaded || shown.current.photo !== photo) shown.current = { photo, path: loaded }
  const { path } = shown.current
  useEffect(() => {
    if (photo && !path) avatars.add(photo)
  }, [avatars, photo, path])
  return useFileUrl(path)
}
