import { encode } from 'blurhash'
import { imageDimensionsFromStream } from 'image-dimensions'
import type { FrameSize } from '@/application/media/image_processing_service'
import { NetworkException, ValidationException } from '@/core/exceptions/server_exception'
import { mostPixels } from '@/domain/media/file_limits'
import { defineJob, type JobContext } from '@/platform/workers/job'

const longestSide = 1024
const quality = 0.85
/**
 * The longest side of a picture that the user is about to crop, in pixels. A larger one would freeze the page for
 * seconds.
 */
const longestToCut = 4096
const shownEverywhere = ['jpeg', 'png', 'gif', 'webp']

/**
 * Matches metadata that may contain the place where a picture was taken, even if it is compressed. Works for all
 * formats in `shownEverywhere`, and also finds the metadata of a second picture or a short film that follows the
 * picture.
 */
const places =
  /Exif|EXIF|eXIf|Raw profile type|Photoshop 3\.0|com\.adobe\.xmp|:GPS|Iptc4xmp|photoshop:(City|State|Country)|ftyp/

interface ProcessedPicture extends FrameSize {
  /** Null if the file can stay as it is. */
  readonly bytes: Uint8Array<ArrayBuffer> | null
  readonly blurHash: string
}

const errors = { NetworkException, ValidationException }

export const processPictureJob = defineJob(
  'processPicture',
  async (file: Blob, context: JobContext): Promise<ProcessedPicture> => {
    const { picture, type } = await open(file)
    const blurHash = await blurHashOf(picture)
    const { width, height } = picture
    const isSmall = Math.max(width, height) <= longestSide
    if (isSmall && shownEverywhere.includes(type) && !(await mayTellPlace(file))) {
      return { bytes: null, width, height, blurHash }
    }
    const canvas = draw(await shrink(picture, longestSide))
    const encoded = await canvas.convertToBlob({ type: 'image/jpeg', quality })
    const bytes = new Uint8Array(await encoded.arrayBuffer())
    context.transfer(bytes.buffer)
    return { bytes, width: canvas.width, height: canvas.height, blurHash }
  },
  errors,
)

export const measurePictureJob = defineJob(
  'measurePicture',
  async (file: Blob): Promise<FrameSize> => {
    const { width, height } = (await open(file)).picture
    return { width, height }
  },
  errors,
)

export const hashPictureJob = defineJob(
  'hashPicture',
  async (file: Blob) => blurHashOf((await open(file)).picture),
  errors,
)

/** Returns null if the page can show the picture as it is, and fast. */
export const convertPictureJob = defineJob(
  'convertPicture',
  async (file: Blob): Promise<Blob | null> => {
    const { type, width, height } = await headOf(file)
    if (type !== 'heic' && Math.max(width, height) <= longestToCut) return null
    const { picture } = await open(file)
    return draw(await shrink(picture, longestToCut)).convertToBlob({ type: 'image/jpeg', quality: 0.95 })
  },
  errors,
)

async function mayTellPlace(file: Blob): Promise<boolean> {
  return places.test(new TextDecoder('latin1').decode(await file.arrayBuffer()))
}

/**
 * Reads type and size from the header. Refuses unknown formats, too many pixels, and AVIF, whose real size can be
 * larger.
 */
async function headOf(file: Blob): Promise<FrameSize & { type: string }> {
  const head = await imageDimensionsFromStream(file.stream())
  if (!head || head.type === 'avif' || head.width * head.height > mostPixels) throw unusable()
  return head
}

/** Decodes a picture, turned upright if the camera was held on its side. */
async function open(file: Blob): Promise<{ picture: ImageBitmap; type: string }> {
  const { type } = await headOf(file)
  try {
    const picture = await (type === 'heic' ? openHeic(file) : createImageBitmap(file))
    if (picture) return { picture, type }
  } catch (error) {
    if (error instanceof NetworkException) throw error
  }
  throw unusable()
}

/**
 * The decoder is only loaded for the first HEIC picture. If that fails, it is a network error, not an invalid picture.
 */
async function openHeic(file: Blob): Promise<ImageBitmap | null> {
  const { decodeHeic } = await import('./decode_heic').catch(() => {
    throw new NetworkException('no_internet')
  })
  return decodeHeic(file)
}

async function shrink(picture: ImageBitmap, longest: number): Promise<ImageBitmap> {
  const scale = longest / Math.max(picture.width, picture.height)
  if (scale >= 1) return picture
  const width = Math.max(1, Math.round(picture.width * scale))
  const height = Math.max(1, Math.round(picture.height * scale))
  const resize = (resizeWidth: number, resizeHeight: number) =>
    createImageBitmap(picture, { resizeWidth, resizeHeight, resizeQuality: 'high' })
  const small = await resize(width, height)
  // For a photo that is shown rotated, Chrome 119 applies the size to the sides as they were stored.
  return small.width === width ? small : resize(height, width)
}

/** Draws on white, because transparent parts would become black in a JPEG. */
function draw(picture: ImageBitmap): OffscreenCanvas {
  const canvas = new OffscreenCanvas(picture.width, picture.height)
  const context = contextOf(canvas)
  context.fillStyle = 'white'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(picture, 0, 0)
  return canvas
}

async function blurHashOf(picture: ImageBitmap): Promise<string> {
  const canvas = draw(await shrink(picture, 32))
  const { data, width, height } = contextOf(canvas).getImageData(0, 0, canvas.width, canvas.height)
  return encode(data, width, height, 4, 4)
}

function contextOf(canvas: OffscreenCanvas): OffscreenCanvasRenderingContext2D {
  const context = canvas.getContext('2d')
  if (!context) throw new Error('There is nothing to draw on.')
  return context
}

function unusable(): ValidationException {
  return new ValidationException('errors.gallery_invalid_image')
}
