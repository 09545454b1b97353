import { mostPixels } from '@/domain/media/file_limits'

/**
 * Whether a picture that somebody has sent can be shown, by the first bytes of its file: a small one can unfold to more
 * than a phone has room for. One that does not say how large it is, no browser opens.
 */
export async function isDecodablePicture(start: Uint8Array): Promise<boolean> {
  const { imageDimensionsFromData } = await import('image-dimensions')
  const size = imageDimensionsFromData(start)
  return !size || size.width * size.height <= mostPixels
}
