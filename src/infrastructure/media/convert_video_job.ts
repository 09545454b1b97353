import {
  Conversion,
  type ConversionOptions,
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
import { even, soundBitrate, type VideoPlan } from '@/domain/media/video_plan'
import { PrivateFileError, type PrivatePath } from '@/platform/files/private_files'
import { WorkerPrivateFiles } from '@/platform/files/worker_private_files'
import { defineJob, type JobContext } from '@/platform/workers/job'
import { ensureAacEncoder } from './ensure_aac_encoder'
import { openVideo } from './video_file'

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
const soundQuality = new Quality({ bitrate: soundBitrate })

/** Writes a part of a video as an MP4, piece by piece: a whole one in memory would end the application on many phones. */
export const convertVideoJob = defineJob(
  'convertVideo',
  async ({ source, target, plan, start, end }: ConvertVideoRequest, context: JobContext<number>) => {
    const { input } = await openVideo(source)
    try {
      const options = plan.kind === 'copy' ? copying : await encoding(plan)
      await files.openToWrite(target, async (file) => {
        const writable = new WritableStream({
          write: ({ position, data }: { position: number; data: Uint8Array }) => file.write(position, data),
        })
        const output = new Output({
          format: new Mp4OutputFormat({ fastStart: false }),
          target: new StreamTarget(writable, { chunked: true, chunkSize }),
        })
        // Where it was taken is nobody's business.
        const common = {
          input,
          output,
          trim: { start, end },
          tags: {},
          tracks: 'primary',
          showWarnings: false,
        } as const
        const conversion = await Conversion.init({ ...common, ...options })
        const hasPictures = conversion.utilizedTracks.some((track) => track.isVideoTrack())
        if (!conversion.isValid || !hasPictures) {
          throw new UnsupportedVideoFormatException(
            conversion.discardedTracks.map(({ reason }) => reason).join(),
          )
        }
        const hasSound = conversion.utilizedTracks.some((track) => track.isAudioTrack())
        if (!hasSound && (await input.getPrimaryAudioTrack())) throw new VideoSoundLostException()
        conversion.onProgress = context.report
        await conversion.execute()
      })
    } finally {
      input.dispose()
    }
  },
  { PrivateFileError, UnsupportedVideoFormatException, VideoSoundLostException },
)

type Options = Pick<ConversionOptions, 'video' | 'audio' | 'copy'>

/** Begins with a picture that stands alone, rather too late than with what the user has cut off. */
const copying: Options = { copy: { boundaryPolicy: 'shrink', shiftTolerance: Number.POSITIVE_INFINITY } }

async function encoding({
  width,
  height,
  frameRate,
  bitrate,
}: VideoPlan & { kind: 'encode' }): Promise<Options> {
  await ensureAacEncoder(soundQuality)
  const quality = new Quality({ bitrate })
  const size = await findEncodableSize(width, height, quality)
  return {
    video: { codec: 'avc', quality, ...size, fit: 'fill', ...(frameRate !== null && { frameRate }) },
    audio: async (track) =>
      (await track.getCodec()) === 'aac' ? {} : { codec: 'aac', quality: soundQuality },
  }
}

/** Some phones encode less than others. */
async function findEncodableSize(width: number, height: number, quality: Quality) {
  for (const scale of [1, 0.75, 0.5]) {
    const size = { width: even(width * scale), height: even(height * scale) }
    if (await canEncodeVideo('avc', { ...size, quality })) return size
  }
  throw new UnsupportedVideoFormatException('This browser encodes no video that others could play.')
}
