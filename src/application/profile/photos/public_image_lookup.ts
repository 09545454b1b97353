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

/** Where the sizes of public pictures are to be had, asked for many pictures at once. */
export class PublicImageLookup {
  /** The oldest first. */
  private readonly known = new Map<string, { image: PublicImage; until: number }>()
  private readonly questions = new BatchQueue<Question>(imagesPerRequest, (batch) => this.ask(batch))

  constructor(
    private readonly files: Pick<FileRepository, 'getPublicImages'>,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {}

  /** Null for a file that has no public picture, or no longer. `isRenewed`: what is known here has proved wrong. */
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
