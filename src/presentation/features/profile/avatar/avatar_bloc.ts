import type {
  GetProfileImageUseCase,
  ProfileImageRequest,
} from '@/application/use_cases/profile/get_profile_image_use_case'
import { NetworkFailure } from '@/core/errors/failure'
import type { NetworkAvailability } from '@/domain/ports/network_availability'
import type { FilePath } from '@/domain/value_objects/files/file_path'
import { Bloc } from '@/platform/bloc/bloc'

const imagesKept = 100

/** A view shows the photo and has no file for it. */
export class AvatarLoadRequested implements ProfileImageRequest {
  constructor(
    readonly userId: string,
    readonly fileId: string,
    readonly size: number,
  ) {}
}

export interface AvatarState {
  /** The local files of photos by `avatarKey`, the newest last. */
  readonly imageCache: ReadonlyMap<string, FilePath>
}

export const avatarKey = ({ userId, fileId, size }: ProfileImageRequest) => [userId, fileId, size].join('/')

/** The photos that avatars show, for the whole application: each is loaded once, however many views want it. */
export class AvatarBloc extends Bloc<AvatarLoadRequested, AvatarState> {
  private readonly loading = new Set<string>()
  /** Views do not ask again by themselves. */
  private readonly missed = new Map<string, AvatarLoadRequested>()

  constructor(
    private readonly images: Pick<GetProfileImageUseCase, 'call' | 'findStored'>,
    network: Pick<NetworkAvailability, 'onConnectivityChanged'>,
  ) {
    super({ imageCache: new Map() })
    this.on(AvatarLoadRequested, (photo) => this.load(photo))
    this.own(network.onConnectivityChanged.subscribe((isOnline) => isOnline && this.loadMissed()))
  }

  private async load(photo: AvatarLoadRequested): Promise<void> {
    const key = avatarKey(photo)
    if (this.state.imageCache.has(key) || this.loading.has(key)) return
    this.loading.add(key)
    this.missed.delete(key)
    const loading = this.images.call(photo).finally(() => this.loading.delete(key))
    // What was seen before stands there at once; whether it is still the right one is known later.
    const stored = await this.images.findStored(photo)
    if (stored && this.loading.has(key)) this.keep(key, stored)
    const image = await loading
    if (image.ok || stored) this.keep(key, image.ok ? image.value : null)
    if (!image.ok && image.failure instanceof NetworkFailure) this.missed.set(key, photo)
  }

  private loadMissed(): void {
    for (const photo of this.missed.values()) this.add(photo)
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
