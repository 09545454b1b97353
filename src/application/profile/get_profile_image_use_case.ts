import { ValidationFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, flatResult, type Result, success, valueOr } from '@/core/errors/result'
import { ForbiddenException, ValidationException } from '@/core/exceptions/server_exception'
import type { FilePath } from '@/domain/media/file_path'
import type { FileRepository } from '@/domain/media/file_repository'
import { type PublicImageVariant, selectVariant } from '@/domain/media/public_image'
import { concatBytes } from '@/platform/files/bytes'
import { parseUrl } from '@/platform/links/parse_url'
import type { ProfileImageFiles, ProfilePhoto } from './photos/profile_image_files'
import type { PublicImageLookup } from './photos/public_image_lookup'

const longestImage = 20 * 1024 * 1024

export interface ProfileImageRequest extends ProfilePhoto {
  /** The side of the square in pixels, as returned by `publicImageSize`. */
  readonly size: number
}

/**
 * Downloads profile photos in the size that is needed. They are public, so all accounts of the device share the files.
 */
export class GetProfileImageUseCase {
  private readonly running = new Map<string, Promise<Result<FilePath>>>()

  constructor(
    private readonly lookup: PublicImageLookup,
    private readonly repository: FileRepository,
    private readonly stored: ProfileImageFiles,
    private readonly guard: Guard,
  ) {}

  /** Returns a stored file with the photo, perhaps in another size; null if there is none. Makes no request. */
  async findStored(request: ProfileImageRequest): Promise<FilePath | null> {
    return valueOr(await this.run(() => this.stored.find(request, request.size)), null)
  }

  /** Returns the file with the photo in this size or the next best. After a failure, `findStored` may have another. */
  call(request: ProfileImageRequest): Promise<Result<FilePath>> {
    const key = [request.userId, request.fileId, request.size].join('/')
    const running = this.running.get(key) ?? this.load(request).finally(() => this.running.delete(key))
    this.running.set(key, running)
    return running
  }

  private async load(request: ProfileImageRequest): Promise<Result<FilePath>> {
    return flatResult(await this.run(() => this.fetch(request)))
  }

  private async fetch(request: ProfileImageRequest, isRenewed = false): Promise<Result<FilePath>> {
    const image = await this.lookup.get(request.fileId, isRenewed)
    if (!image.ok) return image
    if (!image.value) {
      // The photo has been removed from the service.
      await this.stored.delete(request)
      return failed(new ValidationFailure('errors.download_failed'))
    }
    const variant = selectVariant(image.value, request.size)
    const path = variant && (await this.stored.pathOf(request, variant))
    if (!path) throw unusable('No image that could be kept')
    if (await this.stored.exists(path)) return success(path)
    try {
      await this.stored.save(request, variant.width, path, await this.download(variant))
      return success(path)
    } catch (error) {
      // The URLs have expired earlier than expected, so they are requested again, but only once.
      if (error instanceof ForbiddenException && !isRenewed) return this.fetch(request, true)
      throw error
    }
  }

  private async download({ url, width, height }: PublicImageVariant): Promise<Uint8Array<ArrayBuffer>> {
    if (!isPlainAddress(url)) throw unusable('Not the address of a public image')
    const chunks: Uint8Array[] = []
    let length = 0
    for await (const chunk of this.repository.download(url)) {
      length += chunk.length
      if (length > longestImage) throw unusable('Image response exceeds limit')
      chunks.push(chunk)
    }
    const bytes = concatBytes(...chunks)
    const { imageDimensionsFromData } = await import('image-dimensions')
    const size = isWhole(bytes) ? imageDimensionsFromData(bytes) : undefined
    if (size?.type !== 'webp') throw unusable('Incomplete WebP response')
    if (size.width !== width || size.height !== height) throw unusable('Unexpected image dimensions')
    return bytes
  }

  private run<T>(action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: 'GetProfileImageUseCase' })
  }
}

/** Whether the URL has no credentials, query or fragment: public pictures need no permission. */
function isPlainAddress(address: string): boolean {
  const url = parseUrl(address)
  if (!url) return false
  const { protocol, username, password, search, hash } = url
  return /^https?:$/.test(protocol) && [username, password, search, hash].every((part) => part === '')
}

/** Whether the download is complete. The file contains its own length, without the first eight bytes. */
function isWhole(webp: Uint8Array<ArrayBuffer>): boolean {
  return webp.length >= 12 && new DataView(webp.buffer).getUint32(4, true) + 8 === webp.length
}

function unusable(details: string): ValidationException {
  return new ValidationException('errors.download_failed', details)
}
