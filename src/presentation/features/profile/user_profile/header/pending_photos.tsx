import { Box } from '@mui/material'
import { useObjectUrl } from '@/presentation/shared/pictures/use_object_url'
import { ProfilePhotoUploadPreview } from '../../photos/profile_photo_upload_preview'

/** The photos that are being uploaded to the profile, in the order in which they were added. */
export function PendingPhotos({ photos }: { photos: readonly Blob[] }) {
  if (photos.length === 0) return null
  return (
    <Box
      sx={{
        display: 'flex',
        gap: '8px',
        minWidth: 0,
        padding: '4px',
        overflowX: 'auto',
        scrollbarWidth: 'none',
      }}
    >
      {photos.map((photo, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a photo that moves up is just rendered again
        <PendingPhoto key={place} photo={photo} />
      ))}
    </Box>
  )
}

function PendingPhoto({ photo }: { photo: Blob }) {
  const url = useObjectUrl(photo)
  return (
    <ProfilePhotoUploadPreview size={40} isUploading>
      {url && <img src={url} alt="" style={{ width: '100%', height: '100%', objectFit: 'cover' }} />}
    </ProfilePhotoUploadPreview>
  )
}
