import type { MediaEncryptionService } from '@/application/media/media_encryption_service'
import {
  VideoEncodingBudgetExceededException,
  VideoProcessingService,
  type VideoRequest,
} from '@/application/media/video_processing_service'
import { largestUpload } from '@/domain/media/file_limits'
import type { FilePath } from '@/domain/media/file_path'
import {
  estimateSize,
  planEncoding,
  planVideo,
  type VideoMetadata,
  type VideoPlan,
} from '@/domain/media/video_plan'
import { concatBytes } from '@/platform/files/bytes'
import { newDraft } from '@/platform/files/drafts'
import { PrivateFileError, type PrivateFiles } from '@/platform/files/private_files'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import type { JobWorker } from '@/platform/workers/job_worker'
import type { MediaContent } from './video_file'

/**
 * Reads videos on the page, which takes little time, and converts them in a worker. The code for each is loaded with
 * the first video.
 */
export class VideoProcessingServiceImpl extends VideoProcessingService {
  /** Many phones have only one encoder, so videos are converted one after the other. */
  private readonly encoder = new AsyncMutex()

  constructor(
    private readonly files: PrivateFiles,
    private readonly encryption: Pick<MediaEncryptionService, 'decrypt' | 'plaintextLength'>,
    /**
     * Starts a worker that serves `convertVideoJob`. Each video gets a new one, because ending the worker is how a
     * conversion is cancelled.
     */
    private readonly startWorker: () => JobWorker,
  ) {
    super()
  }

  async probe(video: Blob): Promise<VideoMetadata> {
    const { probeVideo } = await import('./video_file')
    return probeVideo(video)
  }

  async isPlayable(path: FilePath, fileKey: string | null, type: 'video' | 'voice'): Promise<boolean> {
    const { isPlayable } = await import('./video_file')
    return isPlayable(await this.open(path, fileKey), type)
  }

  normalizeToMp4(request: VideoRequest): Promise<VideoMetadata> {
    return this.encoder.cancellable(request.signal, () => this.convert(request))
  }

  async *drawFrames(
    video: Blob,
    seconds: readonly number[],
    longestSide: number,
  ): AsyncGenerator<Blob | null> {
    const { drawFrames } = await import('./video_file')
    yield* drawFrames(video, seconds, longestSide)
  }

  private async open(path: FilePath, fileKey: string | null): Promise<MediaContent> {
    if (fileKey === null) {
      const file = await this.files.readBlob(path)
      const read = async (start: number, end: number) =>
        new Uint8Array(await file.slice(start, end).arrayBuffer())
      return { size: file.size, read }
    }
    return {
      size: await this.encryption.plaintextLength(path),
      read: async (start, end) => {
        const pieces: Uint8Array[] = []
        for await (const piece of this.encryption.decrypt(path, fileKey, { start, end })) pieces.push(piece)
        return concatBytes(...pieces)
      },
    }
  }

  private async convert({
    source,
    output,
    signal,
    onProgress,
    ...part
  }: VideoRequest): Promise<VideoMetadata> {
    const video = await this.files.readBlob(source)
    const facts = await this.probe(video)
    const start = Math.min(part.start, facts.seconds)
    const end = Math.min(part.end ?? facts.seconds, facts.seconds)
    const seconds = end - start
    if (estimateSize(facts, seconds) > largestUpload) throw new VideoEncodingBudgetExceededException()
    const [best, other] = await plansFor(video, facts, start, seconds)
    signal.throwIfAborted()

    const draft = newDraft()
    const worker = this.startWorker()
    const cancel = () => worker.end()
    signal.addEventListener('abort', cancel)
    try {
      const { convertVideoJob } = await import('./convert_video_job')
      const write = async (how: VideoPlan) => {
        // The file of the previous attempt may have been longer.
        await this.files.delete(draft)
        // `run` would start the worker again, even if it was ended.
        signal.throwIfAborted()
        const request = { source: video, target: draft, plan: how, start, end }
        await worker.run(convertVideoJob, request, { onProgress })
        return this.files.readBlob(draft)
      }
      // The second plan is used if the first one fails, or if its result turns out too large.
      const made = other ? await write(best).catch(unlessFull) : await write(best)
      signal.throwIfAborted()
      const written = other && (!made || made.size > largestUpload) ? await write(other) : made
      if (!written || written.size > largestUpload) throw new VideoEncodingBudgetExceededException()
      const result = await this.probe(written)
      await this.files.rename(draft, output)
      return result
    } catch (error) {
      signal.throwIfAborted()
      throw error
    } finally {
      signal.removeEventListener('abort', cancel)
      worker.end()
      // After a success, the draft has been renamed already. If an ended worker still has it open, it is deleted later,
      // together with other abandoned drafts.
      await this.files.delete(draft).catch(() => {})
    }
  }
}

/**
 * Returns null, so that the other plan is tried. Throws errors of the file system again: with a full disk, the other
 * plan would also fail, and the user has to know the reason.
 */
function unlessFull(error: unknown): null {
  if (error instanceof PrivateFileError) throw error
  return null
}

/** Returns the best plan for a part of a video and, if there is one, a second plan in case the first one fails. */
async function plansFor(
  video: Blob,
  facts: VideoMetadata,
  start: number,
  seconds: number,
): Promise<[best: VideoPlan, other?: VideoPlan]> {
  const plan = planVideo(facts, seconds)
  if (plan.kind === 'encode') return [plan]
  const encoding = planEncoding(facts, seconds)
  // For a very long video, a copy may be small enough to be sent when an encoded one is not.
  if (estimateSize(facts, seconds, encoding) > largestUpload) return [plan]
  const { canBeginAt } = await import('./video_file')
  return (await canBeginAt(video, start)) ? [plan, encoding] : [encoding, plan]
}
