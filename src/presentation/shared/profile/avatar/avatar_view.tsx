import { Box } from '@mui/material'
import type { Theme } from '@mui/material/styles'
import { useState } from 'react'
import { newestImage } from '@/domain/profile/user_profile'
import { animate } from '@/platform/motion/animate'
import { useFetchedWhenMissing } from '../observation/use_fetched_when_missing'
import { useProfile } from '../observation/use_profile'
import { useProfilePhoto } from '../photos/use_profile_photo'
import { initialsOf } from './initials'

interface AvatarViewProps {
  userId: string
  size: number
  /** False: shows only the initials. */
  showPhoto?: boolean
  /** Round by default. */
  borderRadius?: string
}

/** The picture of a user: the newest photo, or the initials on a colour that is derived from the name. */
export function AvatarView({ userId, size, showPhoto = true, borderRadius = '50%' }: AvatarViewProps) {
  const { profile, isLoading } = useProfile(userId)
  useFetchedWhenMissing(userId, !isLoading && !profile)
  const newest = showPhoto && profile && newestImage(profile)
  const photo = useProfilePhoto(newest ? { userId, fileId: newest.fileId } : null, size)
  const name = profile?.name ?? ''
  return (
    <Box
      // Screen readers skip the picture, because the name is shown beside it.
      aria-hidden
      sx={(theme) => ({
        position: 'relative',
        display: 'grid',
        placeItems: 'center',
        flexShrink: 0,
        overflow: 'hidden',
        backgroundColor: `color-mix(in srgb, ${accentOf(name, theme)} 30%, ${theme.roles.surface})`,
        color: theme.roles.onSurface,
        fontFamily: theme.typography.fontFamily,
        fontWeight: 700,
        lineHeight: 1,
      })}
      style={{ width: size, height: size, borderRadius, fontSize: size / 2.5 }}
    >
      {initialsOf(name)}
      {photo && <Photo key={photo} url={photo} />}
    </Box>
  )
}

/** Covers the initials once it has loaded. If it cannot be loaded, the initials stay visible. */
function Photo({ url }: { url: string }) {
  const [isDrawn, setDrawn] = useState(false)
  return (
    <Box
      component="img"
      src={url}
      alt=""
      decoding="async"
      draggable={false}
      // A photo that the browser has loaded already is shown at once: fading it in would look like flickering.
      ref={(image: HTMLImageElement | null) => {
        if (image?.complete && image.naturalWidth > 0) setDrawn(true)
      }}
      onLoad={({ currentTarget }) => {
        if (!isDrawn) animate(currentTarget, [{ opacity: 0 }, { opacity: 1 }], 300)
        setDrawn(true)
      }}
      sx={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        objectFit: 'cover',
      }}
      style={{ opacity: isDrawn ? 1 : 0 }}
    />
  )
}

function accentOf(name: string, { roles, extraColors }: Theme): string {
  const { green, amber, lightBlue, red } = extraColors
  const accents = [lightBlue, green, amber, roles.tertiary, red, roles.primary]
  const sum = [...name].reduce((total, character) => total + (character.codePointAt(0) ?? 0), 0)
  return accents[sum % accents.length] ?? roles.primary
}
