import {
  BlobSource,
  CanvasSink,
  CustomSource,
  EncodedPacketSink,
  Input,
  type InputAudioTrack,
  type InputVideoTrack,
  MATROSKA,
  MP4,
  prefer,
  QTFF,
  WEBM,
} from 'mediabunny'
import { UnsupportedVideoFormatException } from '@/application/media/video_processing_service'
import { mostFilmPixels } from '@/domain/media/file_limits'
import { convertedSoundBitrate, type VideoMetadata } from '@/domain/media/video_plan'

const quality = 0.82
const formats = [MP4, QTFF, WEBM, MATROSKA]

export interface OpenVideo {
  readonly input: Input
  readonly track: InputVideoTrack
}

/**
 * The caller has to dispose of `input`. Throws an `UnsupportedVideoFormatException` if no video can be read from the
 * file.
 */
export async function openVideo(video: Blob): Promise<OpenVideo> {
  const input = new Input({ source: new BlobSource(video), formats })
  try {
    const track = await input.getPrimaryVideoTrack()
    if (track) return { input, track }
  } catch {
    // For example, the file is incomplete, damaged or no video at all.
  }
  input.dispose()
  throw new UnsupportedVideoFormatException('There are no pictures in it.')
}

const countPixels = async (track: InputVideoTrack) =>
  (await track.getCodedWidth()) * (await track.getCodedHeight())

/** The content of a file; decrypted, if the file is encrypted. */
export interface MediaContent {
  readonly size: number
  read(start: number, end: number): Promise<Uint8Array>
}

/**
 * Whether a received file can be played as what its sender calls it. A video must have pictures, but none so large that
 * they would fill the memory. A voice recording must not have any.
 */
export async function isPlayable(content: MediaContent, type: 'video' | 'voice'): Promise<boolean> {
  const reading = new Set<unknown>()
  const read: MediaContent['read'] = (start, end) =>
    content.read(start, end).catch((error: unknown) => {
      reading.add(error)
      throw error
    })
  const input = new Input({ source: new CustomSource({ getSize: () => content.size, read }), formats })
  try {
    if (await isPictureToo({ size: content.size, read })) return false
    // Most voice recordings cannot be read here, because `formats` only contains video formats.
    const films = (await input.canRead()) ? await input.getVideoTracks() : []
    if (type === 'voice') return films.length === 0
    const pixels = await Promise.all(films.map(countPixels))
    return films.length > 0 && pixels.every((count) => count <= mostFilmPixels)
  } catch (error) {
    // An error with `reading.size` above 0 comes from reading the file, which does not mean that it is damaged.
    if (reading.size > 0) throw error
    return false
  } finally {
    input.dispose()
  }
}

/**
 * Whether the file may also be an AVIF picture. Browsers could show such a file as a picture, which was never checked.
 */
async function isPictureToo({ size, read }: MediaContent): Promise<boolean> {
  const head = await read(0, Math.min(size, 4096))
  const text = new TextDecoder('latin1').decode(head)
  if (text.slice(4, 8) !== 'ftyp') return false
  const length = new DataView(head.buffer, head.byteOffset).getUint32(0)
  return length < 8 || length > head.length || /avi[fs]/.test(text.slice(8, length))
}

/**
 * Finds the audio track to use. Some videos contain the same sound in several formats: prefers one that can be kept.
 */
export const findSound = (input: Input): Promise<InputAudioTrack | null> =>
  input.getPrimaryAudioTrack({ sortBy: async (sound) => prefer(await staysHere(sound)) })

/** Whether this browser can copy or convert the sound. */
const staysHere = async (sound: InputAudioTrack) =>
  (await sound.getCodec()) === 'aac' || (await sound.canDecode())

/**
 * Returns the bitrate to expect for the sound that is sent. AAC is not converted, so it may have a higher one of its
 * own.
 */
async function bitrateOf(sound: InputAudioTrack | null): Promise<number> {
  if (!sound || (await sound.getCodec()) !== 'aac') return convertedSoundBitrate
  const { averageBitrate } = await sound.computePacketStats(1000, { metadataOnly: true })
  return Number.isFinite(averageBitrate)
    ? Math.max(convertedSoundBitrate, Math.round(averageBitrate))
    : convertedSoundBitrate
}

export async function probeVideo(video: Blob): Promise<VideoMetadata> {
  const { input, track } = await openVideo(video)
  try {
    const seconds = await input.computeDuration()
    if (!(seconds > 0)) throw new UnsupportedVideoFormatException('Its pictures are missing.')
    const sound = await findSound(input)
    const hasKnownSound = !sound || (await sound.getCodec()) === 'aac'
    const { bestGuessFrameRate } = await track.computeFrameRateMetrics()
    return {
      width: await track.getDisplayWidth(),
      height: await track.getDisplayHeight(),
      seconds,
      frameRate: Number.isFinite(bestGuessFrameRate) ? bestGuessFrameRate : 0,
      size: video.size,
      isPlayable:
        (await input.getFormat()) === MP4 &&
        (await track.getCodec()) === 'avc' &&
        (await countPixels(track)) <= mostFilmPixels &&
        hasKnownSound,
      losesSound: sound !== null && !(await staysHere(sound)),
      soundBitrate: await bitrateOf(sound),
    }
  } finally {
    input.dispose()
  }
}

/**
 * In seconds: how long a copy may begin with sound only, until its first key frame. The few videos that exceed this are
 * encoded if possible, which takes long on a phone.
 */
const longestBlank = 5

/** Whether a copy that begins at `start` soon shows a picture. Until its first key frame, it has only sound. */
export async function canBeginAt(video: Blob, start: number): Promise<boolean> {
  const { input, track } = await openVideo(video)
  try {
    const packets = new EncodedPacketSink(track)
    const before = await packets.getKeyPacket(start, { metadataOnly: true })
    if (!before || start - before.timestamp < 0.001) return true
    const next = await packets.getNextKeyPacket(before, { metadataOnly: true })
    return next !== null && next.timestamp - start <= longestBlank
  } finally {
    input.dispose()
  }
}

/** Yields the pictures at these seconds, each as soon as it is ready; null where there is none. */
export async function* drawFrames(
  video: Blob,
  seconds: readonly number[],
  longestSide: number,
): AsyncGenerator<Blob | null> {
  const { input, track } = await openVideo(video)
  try {
    const [width, height] = [await track.getDisplayWidth(), await track.getDisplayHeight()]
    const scale = Math.min(1, longestSide / Math.max(width, height))
    const size = { width: Math.round(width * scale), height: Math.round(height * scale) }
    const sink = new CanvasSink(track, { ...size, fit: 'fill', poolSize: 1 })
    for await (const frame of sink.canvasesAtTimestamps(seconds)) yield frame && encode(frame.canvas)
  } finally {
    input.dispose()
  }
}

function encode(canvas: HTMLCanvasElement | OffscreenCanvas): Promise<Blob | null> {
  const type = 'image/jpeg'
  if (canvas instanceof OffscreenCanvas) return canvas.convertToBlob({ type, quality })
  return new Promise((resolve) => canvas.toBlob(resolve, type, quality))
}
