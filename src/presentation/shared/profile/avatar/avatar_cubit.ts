import { filter, merge, NEVER, type Observable, Subject, take, timer } from 'rxjs'
import type {
  GetProfileImageUseCase,
  ProfileImageRequest,
} from '@/application/profile/get_profile_image_use_case'
import { type Failure, mayPass, NetworkFailure } from '@/core/errors/failure'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { FilePath } from '@/domain/media/file_path'
import { Cubit } from '@/platform/state_holders/cubit'
import { afterPause } from '@/platform/streams/after_pause'

const imagesKept = 100
/** In milliseconds. Longer than the time between two rows that scroll into view. */
const shortPause = 100
/** Milliseconds before each retry of a photo whose loading has failed for a reason that may pass. */
const retryPauses = [5_000, 30_000, 120_000]
/**
 * Milliseconds before any other retry, however often the photo comes into sight. After a network error, the photo is
 * also retried once the network is back.
 */
const longPause = 600_000

export interface AvatarState {
  /** The local files of photos by `avatarKey`, the newest last. */
  readonly imageCache: ReadonlyMap<string, FilePath>
}

export const avatarKey = ({ userId, fileId, size }: ProfileImageRequest) => [userId, fileId, size].join('/')

/**
 * The photos of avatars, for the whole application: each is loaded once, however many views show it. A stored photo
 * appears at once. The service is asked when scrolling pauses, and only for photos that are still shown.
 */
export class AvatarCubit extends Cubit<AvatarState> {
  /** Photos that a view shows and that may be missing or out of date. */
  private readonly waiting = new Set<ProfileImageRequest>()
  private readonly questions = new Subject<void>()
  /** The photos that are being loaded, and those that rest after a failure. */
  private readonly busy = new Set<string>()
  private readonly failures = new Map<string, number>()
  private readonly upToDate = new Set<string>()
  private readonly online$: Observable<boolean>

  constructor(
    private readonly images: Pick<GetProfileImageUseCase, 'call' | 'findStored'>,
    network: Pick<NetworkAvailability, 'onConnectivityChanged'>,
  ) {
    super({ imageCache: new Map() })
    this.online$ = network.onConnectivityChanged.pipe(filter((isOnline) => isOnline))
    this.own(
      this.online$.subscribe(() => {
        this.failures.clear()
        this.questions.next()
      }),
    )
    this.own(
      this.questions.pipe(afterPause(shortPause)).subscribe(() => {
        for (const photo of this.waiting) void this.load(photo)
      }),
    )
  }

  /** To be called when a view begins to show the photo. Loads it, unless it is up to date. */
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

  /** To be called when the view is unmounted, or shows another photo. */
  leave(photo: ProfileImageRequest): void {
    this.waiting.delete(photo)
  }

  private async load(photo: ProfileImageRequest): Promise<void> {
    const key = avatarKey(photo)
    if (this.busy.has(key)) return
    this.busy.add(key)
    const image = await this.images.call(photo)
    // Until the photo can be loaded, another stored size of it is shown instead, unless the photo was taken down.
    this.keep(key, image.ok ? image.value : await this.images.findStored(photo))
    if (!image.ok) return this.rest(key, image.failure)
    this.busy.delete(key)
    this.failures.delete(key)
    this.upToDate.add(key)
    for (const other of this.waiting) if (avatarKey(other) === key) this.waiting.delete(other)
  }

  /** Sends no requests for the photo for a while, and then retries it if a view still shows it. */
  private rest(key: string, failure: Failure): void {
    const failures = this.failures.get(key) ?? 0
    this.failures.set(key, failures + 1)
    const pause = (mayPass(failure) && retryPauses[failures]) || longPause
    const end$ = merge(timer(pause), failure instanceof NetworkFailure ? this.online$ : NEVER)
    this.own(
      end$.pipe(take(1)).subscribe(() => {
        this.busy.delete(key)
        this.questions.next()
      }),
    )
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
