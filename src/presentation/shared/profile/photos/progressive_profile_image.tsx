import { Box } from '@mui/material'
import { useState } from 'react'
import { black } from '@/core/theme/colors'
import type { ProfileImage } from '@/domain/profile/user_profile'
import { useElementWidth } from '@/presentation/shared/layout/use_element_width'
import { BlurHashView } from '@/presentation/shared/pictures/blur_hash_view'
import { useProfilePhoto } from './use_profile_photo'

interface ProgressiveProfileImageProps {
  userId: string
  image: ProfileImage
}

/** A profile photo that fills a square. Until it has loaded, a blurred preview is shown. */
export function ProgressiveProfileImage(props: ProgressiveProfileImageProps) {
  return <Photo key={props.image.fileId} {...props} />
}

function Photo({ userId, image }: ProgressiveProfileImageProps) {
  const [box, side] = useElementWidth<HTMLDivElement>()
  // The size that is needed is known once the box has been laid out.
  const url = useProfilePhoto(side > 0 ? { userId, fileId: image.fileId } : null, side)
  const [drawn, setDrawn] = useState<string | null>(null)
  // A smaller version of the photo stays until the larger one has faded in over it.
  const layers = new Set([drawn, url].filter((layer) => layer !== null))
  return (
    <Box ref={box} sx={{ position: 'relative', aspectRatio: 1, width: '100%', backgroundColor: black(0.12) }}>
      {image.blurHash && <BlurHashView blurHash={image.blurHash} />}
      {[...layers].map((layer) => (
        <FadingImage key={layer} url={layer} onDrawn={() => layer === url && setDrawn(layer)} />
      ))}
    </Box>
  )
}

function FadingImage({ url, onDrawn }: { url: string; onDrawn: () => void }) {
  const [isLoaded, setLoaded] = useState(false)
  return (
    <Box
      component="img"
      src={url}
      alt=""
      decoding="async"
      draggable={false}
      onLoad={() => setLoaded(true)}
      onTransitionEnd={onDrawn}
      sx={{
        position: 'absolute',
        inset: 0,
        width: '100%',
        height: '100%',
        objectFit: 'cover',
        transition: 'opacity 500ms ease-in-out',
      }}
      style={{ opacity: isLoaded ? 1 : 0 }}
    />
  )
}
