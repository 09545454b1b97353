import type { SecureTimeService } from '@/application/device/secure_time_service'
import { mapResult, type Result, success } from '@/core/errors/result'
import type { FileRepository } from '@/domain/media/file_repository'
import type { PublicImage } from '@/domain/media/public_image'
import { BatchQueue } from '@/platform/promises/batch_queue'

const imagesPerRequest = 50
const longestUse = 3_600_000
const imagesKept = 256

interface Question {
  readonly fileId: string
  answer(result: Result<PublicImage | null>): void
}

/** Looks up the URLs of public pictures in their different sizes, with one request for many pictures. */
export class PublicImageLookup {
  /** By file id, the oldest entry first. */
  private readonly known = new Map<string, { image: PublicImage; until: number }>()
  private readonly questions = new BatchQueue<Question>(imagesPerRequest, (batch) => this.ask(batch))

  constructor(
    private readonly files: Pick<FileRepository, 'getPublicImages'>,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {}

  /** Returns null for a file that is no public picture (any more). `isRenewed`: the cached URLs no longer work. */
  async get(fileId: string, isRenewed: boolean): Promise<Result<PublicImage | null>> {
    const known = this.known.get(fileId)
    if (known && !isRenewed && this.time.now() < known.until) return success(known.image)
    return new Promise((answer) => this.questions.add({ fileId, answer }))
  }

  private async ask(questions: readonly Question[]): Promise<void> {
    const fileIds = [...new Set(questions.map(({ fileId }) => fileId))]
    const images = await this.files.getPublicImages(fileIds)
    if (images.ok) for (const fileId of fileIds) this.remember(fileId, images.value.get(fileId))
    for (const { fileId, answer } of questions) {
      answer(mapResult(images, (found) => found.get(fileId) ?? null))
    }
  }

  private remember(fileId: string, image: PublicImage | undefined): void {
    this.known.delete(fileId)
    if (!image) return
    const until = Math.min(image.refreshAfterUtc.getTime(), this.time.now() + longestUse)
    this.known.set(fileId, { image, until })
    const [oldest] = this.known.keys()
    if (this.known.size > imagesKept && oldest !== undefined) this.known.delete(oldest)
  }
}
