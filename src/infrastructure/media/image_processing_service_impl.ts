import {
  type FrameSize,
  ImageProcessingService,
  type ProcessedImage,
} from '@/application/media/image_processing_service'
import type { Guard } from '@/core/errors/guard'
import { type Result, valueOr } from '@/core/errors/result'
import type { FilePath } from '@/domain/media/file_path'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { JobWorker } from '@/platform/workers/job_worker'

/** Reads and writes pictures in a worker of their own, which comes with the first of them. */
export class ImageProcessingServiceImpl extends ImageProcessingService {
  constructor(
    /** It has to serve the `picture_jobs`. */
    private readonly worker: JobWorker,
    private readonly files: PrivateFiles,
    private readonly guard: Guard,
  ) {
    super()
  }

  makeShowable(picture: Blob): Promise<Result<Blob>> {
    return this.run('makeShowable', async () => {
      const { convertPictureJob } = await import('./picture_jobs')
      return (await this.worker.run(convertPictureJob, picture)) ?? picture
    })
  }

  async readImageFrameSize(path: FilePath): Promise<FrameSize | null> {
    const measured = await this.run('readImageFrameSize', async () => {
      const { measurePictureJob } = await import('./picture_jobs')
      return this.worker.run(measurePictureJob, await this.files.readBlob(path))
    })
    return valueOr(measured, null)
  }

  processImage(path: FilePath): Promise<Result<ProcessedImage>> {
    return this.run('processImage', async () => {
      const { processPictureJob } = await import('./picture_jobs')
      const { bytes, ...picture } = await this.worker.run(processPictureJob, await this.files.readBlob(path))
      return { ...picture, bytes: bytes ?? (await this.files.read(path)) }
    })
  }

  async encodeBlurHash(picture: Blob): Promise<string> {
    const { hashPictureJob } = await import('./picture_jobs')
    return this.worker.run(hashPictureJob, picture)
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: `ImageProcessingService.${operation}` })
  }
}
