import { filter, merge, Subject } from 'rxjs'
import type {
  GetProfileImageUseCase,
  ProfileImageRequest,
} from '@/application/profile/get_profile_image_use_case'
import { NetworkFailure } from '@/core/errors/failure'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { FilePath } from '@/domain/media/file_path'
import { Cubit } from '@/platform/state_holders/cubit'
import { afterPause } from '@/platform/streams/after_pause'

const imagesKept = 100
/** In milliseconds. Rows that scroll by come quicker one after the other. */
const shortPause = 100

export interface AvatarState {
  /** The local files of photos by `avatarKey`, the newest last. */
  readonly imageCache: ReadonlyMap<string, FilePath>
}

export const avatarKey = ({ userId, fileId, size }: ProfileImageRequest) => [userId, fileId, size].join('/')

/**
 * The photos that avatars show, for the whole application: each is loaded once, however many views want it. What is
 * stored stands there at once; the service is asked once the scrolling pauses, and only about what is still shown.
 */
export class AvatarCubit extends Cubit<AvatarState> {
  /** Shown by a view, and nobody knows yet whether what is stored is right. */
  private readonly waiting = new Set<ProfileImageRequest>()
  private readonly questions = new Subject<void>()
  private readonly loading = new Set<string>()
  private readonly upToDate = new Set<string>()

  constructor(
    private readonly images: Pick<GetProfileImageUseCase, 'call' | 'findStored'>,
    network: Pick<NetworkAvailability, 'onConnectivityChanged'>,
  ) {
    super({ imageCache: new Map() })
    const isBack = network.onConnectivityChanged.pipe(filter((isOnline) => isOnline))
    this.own(
      merge(this.questions.pipe(afterPause(shortPause)), isBack).subscribe(() => {
        for (const photo of this.waiting) void this.load(photo)
      }),
    )
  }

  /** A view shows the photo and has no file for it. */
  async show(photo: ProfileImageRequest): Promise<void> {
    const key = avatarKey(photo)
    this.waiting.add(photo)
    if (!this.state.imageCache.has(key)) {
      const stored = await this.images.findStored(photo)
      if (stored && !this.state.imageCache.has(key)) this.keep(key, stored)
    }
    if (this.state.imageCache.has(key) && this.upToDate.has(key)) this.waiting.delete(photo)
    else this.questions.next()
  }

  /** The view that asked for it has gone, or shows another one. */
  leave(photo: ProfileImageRequest): void {
    this.waiting.delete(photo)
  }

  private async load(photo: ProfileImageRequest): Promise<void> {
    const key = avatarKey(photo)
    if (this.loading.has(key)) return
    this.loading.add(key)
    const image = await this.images.call(photo)
    this.loading.delete(key)
    // Views do not ask again by themselves.
    if (!image.ok && image.failure instanceof NetworkFailure) return
    for (const other of this.waiting) if (avatarKey(other) === key) this.waiting.delete(other)
    if (image.ok) this.upToDate.add(key)
    this.keep(key, image.ok ? image.value : null)
  }

  private keep(key: string, path: FilePath | null): void {
    const imageCache = new Map(this.state.imageCache)
    imageCache.delete(key)
    if (path) imageCache.set(key, path)
    const [oldest] = imageCache.keys()
    if (imageCache.size > imagesKept && oldest !== undefined) imageCache.delete(oldest)
    this.emit({ imageCache })
  }
}
