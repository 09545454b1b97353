import BrokenImageOutlined from '@mui/icons-material/BrokenImageOutlined'
import { styled } from '@mui/material/styles'
import { useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { FilePath } from '@/domain/media/file_path'
import { useFileUrl } from '@/platform/files/use_file_url'
import { BlurHashView } from '@/presentation/shared/pictures/blur_hash_view'

interface SecureImageProps {
  /** Null while there is no picture to show, for example because it is not on this device or must not be seen yet. */
  path: FilePath | null
  /** The key of an encrypted file. */
  fileKey?: string | null
  /** Empty when there is none. */
  blurHash?: string
  /** Says in the picture's place why it cannot be shown. */
  problem?: TextKey
  /** Screen readers skip the picture, because a control that lies over it already has a name. */
  isNamed?: boolean
  fit?: 'cover' | 'contain' | 'scale-down'
}

/** A picture that fills its container. A blurred preview is shown until it has loaded. */
export function SecureImage({
  path,
  fileKey = null,
  blurHash = '',
  problem,
  isNamed = false,
  fit = 'cover',
}: SecureImageProps) {
  const translate = useTranslate()
  const open = useFileUrl(path, fileKey)
  // If the file was moved or encrypted, its old URL is shown until the file is open again. So a component must not be
  // reused for another picture: at first, it would show the previous one.
  const [last, setLast] = useState(open)
  if (open !== null && open !== last) setLast(open)
  const url = path === null ? null : (open ?? last)
  const [broken, setBroken] = useState<string | null>(null)
  const isBroken = Boolean(problem) || (url !== null && url === broken)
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
          <span>{translate.get(problem ?? 'errors.file_damaged')}</span>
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
    // Keeps the text readable: the blurred preview behind it may have any colour.
    backgroundColor: `rgb(from ${roles.surfaceContainer} r g b / 75%)`,
  },
  '@container (max-width: 140px)': { '& .broken span': { display: 'none' } },
}))
