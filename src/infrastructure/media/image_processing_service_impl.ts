/*
 * Hands pictures to a worker to be converted, measured, processed or hashed, and lets the page
 * itself check whether a file can be shown. The worker gets blobs instead of paths, so it needs no
 * access to the private files. Methods that go through `run` report errors as a failed result,
 * while `isShowable` and `encodeBlurHash` reject.
 */
import {
  type FrameSize,
  ImageProcessingService,
  type ProcessedImage,
} from '@/application/media/image_processing_service'
import type { MediaEncryptionService } from '@/application/media/media_encryption_service'
import type { Guard } from '@/core/errors/guard'
import { type Result, valueOr } from '@/core/errors/result'
import { mostPixels } from '@/domain/media/file_limits'
import type { FilePath } from '@/domain/media/file_path'
import type { FileUrls } from '@/platform/files/file_urls'
import type { PrivateFiles } from '@/platform/files/private_files'
import type { JobWorker } from '@/platform/workers/job_worker'
import { countUntoldPixels } from './count_untold_pixels'

/** Processes pictures in a worker of its own, which is started for the first picture. */
export class ImageProcessingServiceImpl extends ImageProcessingService {
  constructor(
    /** Has to serve the jobs of `picture_jobs.ts`. */
    private readonly worker: JobWorker,
    private readonly files: PrivateFiles,
    private readonly encryption: Pick<MediaEncryptionService, 'decrypt'>,
    private readonly urls: Pick<FileUrls, 'hold' | 'discard'>,
    private readonly guard: Guard,
  ) {
    super()
  }

  makeShowable(picture: Blob): Promise<Result<Blob>> {
    return this.run('makeShowable', async () => {
      const { convertPictureJob } = await import('./picture_jobs')
      // The job returns nothing if the picture can stay as it is, and the caller then gets its own
      // blob back.
      return (await this.worker.run(convertPictureJob, picture)) ?? picture
    })
  }

  /**
   * Asks the browser for the size, because formats store it in different places, and decoders disagree about them. The
   * browser reads the whole file, but does not decode the picture before it is part of a page.
   */
  async isShowable(path: FilePath, fileKey: string | null): Promise<boolean> {
    const image = new Image()
    try {
      image.src = await this.urls.hold(path, fileKey)
      // The handlers are set in time although `src` comes first, because load events are not fired
      // before the running code has ended.
      const isPicture = await new Promise<boolean>((resolve) => {
        image.onload = () => resolve(true)
        image.onerror = () => resolve(false)
      })
      // Exactly `mostPixels` is still accepted. This check comes first because it needs no second
      // reading of the file. It cannot suffice: a photo of 20,000 x 20,000 whose metadata claims
      // 200 x 200 counts as 40,000 pixels here, and is refused by the count below.
      if (!isPicture || image.naturalWidth * image.naturalHeight > mostPixels) return false
      return (await countUntoldPixels(this.read(path, fileKey))) <= mostPixels
    } finally {
      // Also runs if `hold` fails or the picture is refused. It goes by the path alone, so an
      // address that others hold for this file ends too.
      this.urls.discard(path)
    }
  }

  async readImageFrameSize(path: FilePath): Promise<FrameSize | null> {
    const measured = await this.run('readImageFrameSize', async () => {
      const { measurePictureJob } = await import('./picture_jobs')
      return this.worker.run(measurePictureJob, await this.files.readBlob(path))
    })
    // A file that cannot be read and a picture that cannot be measured both give null.
    return valueOr(measured, null)
  }

  processImage(path: FilePath): Promise<Result<ProcessedImage>> {
    return this.run('processImage', async () => {
      const { processPictureJob } = await import('./picture_jobs')
      const { bytes, ...picture } = await this.worker.run(processPictureJob, await this.files.readBlob(path))
      // Without bytes from the job, the original is kept, and is read from the files only in that
      // case.
      return { ...picture, bytes: bytes ?? (await this.files.read(path)) }
    })
  }

  async encodeBlurHash(picture: Blob): Promise<string> {
    const { hashPictureJob } = await import('./picture_jobs')
    return this.worker.run(hashPictureJob, picture)
  }

  private async *read(path: FilePath, fileKey: string | null): AsyncGenerator<Uint8Array> {
    // A plain file comes as one piece, an encrypted one in as many as `decrypt` yields. `yield`
    // awaits the promise in an async generator.
    if (fileKey === null) yield this.files.read(path)
    else yield* this.encryption.decrypt(path, fileKey)
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: `ImageProcessingService.${operation}` })
  }
}
