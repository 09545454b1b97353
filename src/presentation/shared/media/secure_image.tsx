import BrokenImageOutlined from '@mui/icons-material/BrokenImageOutlined'
import { styled } from '@mui/material/styles'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { FilePath } from '@/domain/media/file_path'
import { useFileUrl } from '@/platform/files/use_file_url'
import { BlurHashView } from '@/presentation/shared/pictures/blur_hash_view'

interface SecureImageProps {
  /** Null while the file is not on this device, or must not be seen yet. */
  path: FilePath | null
  /** Opens a sealed file. */
  fileKey?: string | null
  /** Empty when there is none. */
  blurHash?: string
  /** There will never be a picture: this is said in its place. */
  isDamaged?: boolean
  /** What lies above it says already that here is a picture. */
  isNamed?: boolean
  fit?: 'cover' | 'contain' | 'scale-down'
}

/** A picture in all the room around it, with its blurred outline until it is there. */
export function SecureImage({
  path,
  fileKey = null,
  blurHash = '',
  isDamaged = false,
  isNamed = false,
  fit = 'cover',
}: SecureImageProps) {
  const translate = useTranslate()
  const open = useFileUrl(path, fileKey)
  // Each picture has a view of its own: one that has moved or was sealed is shown as before until it is open again.
  const [last, setLast] = useState(open)
  if (open !== null && open !== last) setLast(open)
  const url = path === null ? null : (open ?? last)
  const [broken, setBroken] = useState<string | null>(null)
  const isBroken = isDamaged || (url !== null && url === broken)
  return (
    <Frame>
      {blurHash && <BlurHashView blurHash={blurHash} />}
      {url && !isBroken && (
        <img
          src={url}
          alt={isNamed ? '' : translate.get('label.image')}
          draggable={false}
          onError={() => setBroken(url)}
          style={{ objectFit: fit }}
        />
      )}
      {isBroken && (
        <span className="broken">
          <BrokenImageOutlined />
          <span>{translate.get('errors.file_damaged')}</span>
        </span>
      )}
    </Frame>
  )
}

const Frame = styled('div')(({ theme: { roles, typography } }) => ({
  position: 'absolute',
  inset: 0,
  overflow: 'hidden',
  containerType: 'size',
  background: `linear-gradient(135deg, ${roles.surfaceContainerHigh}, ${roles.surfaceContainerLow})`,
  '& img': { position: 'absolute', inset: 0, width: '100%', height: '100%' },
  '& .broken': {
    position: 'absolute',
    inset: 0,
    display: 'flex',
    flexDirection: 'column',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    padding: 8,
    textAlign: 'center',
    ...typography.labelSmall,
    color: roles.onSurfaceVariant,
    // On an outline that may have any colour.
    backgroundColor: `rgb(from ${roles.surfaceContainer} r g b / 75%)`,
  },
  '@container (max-width: 140px)': { '& .broken span': { display: 'none' } },
}))
