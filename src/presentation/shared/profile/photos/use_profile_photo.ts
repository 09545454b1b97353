import { useEffect, useMemo, useRef } from 'react'
import type { ProfilePhoto } from '@/application/profile/photos/profile_image_files'
import { publicImageSize } from '@/domain/media/public_image'
import { useFileUrl } from '@/platform/files/use_file_url'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState } from '@/platform/state_holders/hooks'
import { AvatarCubit, avatarKey } from '../avatar/avatar_cubit'

/** Returns the URL of a photo for a square of `side` CSS pixels; null without a photo, and until it has loaded. */
export function useProfilePhoto(wanted: ProfilePhoto | null, side: number): string | null {
  const avatars = useService(AvatarCubit)
  const userId = wanted?.userId
  const fileId = wanted?.fileId
  const size = publicImageSize(side, devicePixelRatio)
  const photo = useMemo(() => (userId && fileId ? { userId, fileId, size } : null), [userId, fileId, size])
  const loaded = useCubitState(avatars, ({ imageCache }) => photo && imageCache.get(avatarKey(photo))) ?? null
  // The view keeps its photo when the small cache has dropped it, and while a larger version is loading.
  const shown = useRef({ fileId, path: loaded })
  if (loaded || shown.current.fileId !== fileId) shown.current = { fileId, path: loaded }
  const { path } = shown.current
  useEffect(() => {
    if (!photo) return
    void avatars.show(photo)
    return () => avatars.leave(photo)
  }, [avatars, photo])
  return useFileUrl(path)
}
