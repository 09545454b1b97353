import {
  Conversion,
  type ConversionCopyOptions,
  type ConversionVideoOptions,
  canEncodeVideo,
  Mp4OutputFormat,
  Output,
  Quality,
  StreamTarget,
} from 'mediabunny'
import {
  UnsupportedVideoFormatException,
  VideoSoundLostException,
} from '@/application/media/video_processing_service'
import { convertedSoundBitrate, even, type VideoPlan } from '@/domain/media/video_plan'
import { PrivateFileError, type PrivatePath } from '@/platform/files/private_files'
import { WorkerPrivateFiles } from '@/platform/files/worker_private_files'
import { defineJob, type JobContext } from '@/platform/workers/job'
import { ensureAacEncoder } from './ensure_aac_encoder'
import { findSound, openVideo } from './video_file'

interface ConvertVideoRequest {
  readonly source: Blob
  readonly target: PrivatePath
  readonly plan: VideoPlan
  /** In seconds. */
  readonly start: number
  readonly end: number
}

const files = new WorkerPrivateFiles()
const chunkSize = 4 * 1024 * 1024
const soundQuality = new Quality({ bitrate: convertedSoundBitrate })

/**
 * Writes a part of a video as an MP4, in chunks: a whole video in memory would crash the application on many phones.
 */
export const convertVideoJob = defineJob(
  'convertVideo',
  async ({ source, target, plan, start, end }: ConvertVideoRequest, context: JobContext<number>) => {
    const { input, track } = await openVideo(source)
    try {
      const sound = await findSound(input)
      const isCopied = plan.kind === 'copy'
      const video = isCopied ? {} : await encoding(plan)
      const audio =
        isCopied || (await sound?.getCodec()) === 'aac'
          ? {}
          : { codec: 'aac' as const, quality: soundQuality }
      await files.openToWrite(target, async (file) => {
        const writable = new WritableStream({
          write: ({ position, data }: { position: number; data: Uint8Array }) => file.write(position, data),
        })
        const output = new Output({
          format: new Mp4OutputFormat({ fastStart: false }),
          target: new StreamTarget(writable, { chunked: true, chunkSize }),
        })
        const conversion = await Conversion.init({
          input,
          output,
          trim: { start, end },
          // Removes metadata such as the place where the video was taken.
          tags: {},
          video: ({ id }) => (id === track.id ? video : { discard: true }),
          audio: ({ id }) => (id === sound?.id ? audio : { discard: true }),
          ...(isCopied && { copy: copying }),
          showWarnings: false,
        })
        const hasPictures = conversion.utilizedTracks.some((used) => used.isVideoTrack())
        if (!conversion.isValid || !hasPictures) {
          throw new UnsupportedVideoFormatException(
            conversion.discardedTracks.map(({ reason }) => reason).join(),
          )
        }
        const hasSound = conversion.utilizedTracks.some((used) => used.isAudioTrack())
        if (!hasSound && sound) throw new VideoSoundLostException()
        conversion.onProgress = context.report
        await conversion.execute()
      })
    } finally {
      input.dispose()
    }
  },
  { PrivateFileError, UnsupportedVideoFormatException, VideoSoundLostException },
)

/**
 * A copy has to begin with a key frame. It begins with the next one, because the previous one would show something that
 * the user has cut off.
 */
const copying: ConversionCopyOptions = {
  boundaryPolicy: 'shrink',
  shiftTolerance: Number.POSITIVE_INFINITY,
}

async function encoding({
  width,
  height,
  frameRate,
  bitrate,
}: VideoPlan & { kind: 'encode' }): Promise<ConversionVideoOptions> {
  await ensureAacEncoder(soundQuality)
  const quality = new Quality({ bitrate })
  const size = await findEncodableSize(width, height, quality)
  return { codec: 'avc', quality, ...size, fit: 'fill', ...(frameRate !== null && { frameRate }) }
}

/** Finds a size that this phone can encode: the planned one if possible, otherwise a smaller one. */
async function findEncodableSize(width: number, height: number, quality: Quality) {
  for (const scale of [1, 0.75, 0.5]) {
    const size = { width: even(width * scale), height: even(height * scale) }
    if (await canEncodeVideo('avc', { ...size, quality })) return size
  }
  throw new UnsupportedVideoFormatException('This browser encodes no video that others could play.')
}
