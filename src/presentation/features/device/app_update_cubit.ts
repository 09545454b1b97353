import { filter, timer } from 'rxjs'
import type { ExternalLinkService } from '@/application/device/external_link_service'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { TextKey } from '@/core/texts/text_table'
import type { AppInfoProvider } from '@/domain/device/app_info_provider'
import { decideUpdate, type UpdateDecision } from '@/domain/device/app_release'
import type { AppReleaseRepository } from '@/domain/device/app_release_repository'
import type { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import type { ApplicationUpdate } from '@/platform/offline/application_update'
import { Cubit } from '@/platform/state_holders/cubit'

const minute = 60_000
const hour = 60 * minute

/** The route name of the screen for forced updates, which the user cannot close. */
export const forcedUpdateName = 'forced update'

export interface AppUpdateState {
  readonly decision: UpdateDecision | null
  /** Whether the files of a newer version are stored on this device. */
  readonly isReady: boolean
  /** The name of the version that the user has dismissed; null if there is none. */
  readonly dismissed: string | null
  readonly isUpdating: boolean
  readonly failureKey: TextKey | null
}

export interface AppUpdateServices {
  releases: AppReleaseRepository
  application: AppInfoProvider
  device: DeviceInfoProvider
  files: Pick<ApplicationUpdate, 'isReady$' | 'find' | 'apply'>
  links: ExternalLinkService
  time: Pick<SecureTimeService, 'now'>
}

/**
 * Returns how the update is shown; null if it is not. Even a version that is no longer supported can be used until the
 * newer one is stored on this device. Meanwhile, `AppUpdateCubit` keeps looking for the new files.
 */
export function shownUpdate({ decision, isReady, dismissed }: AppUpdateState): 'forced' | 'flexible' | null {
  if (!decision || decision.priority === 'none') return null
  if (decision.priority === 'forced' && isReady) return 'forced'
  return dismissed === decision.latest.versionName ? null : 'flexible'
}

/**
 * Finds out whether there is a newer version, according to the platform service, and whether its files are stored
 * already.
 */
export class AppUpdateCubit extends Cubit<AppUpdateState> {
  private succeededAt = Number.NEGATIVE_INFINITY
  private triedAt = Number.NEGATIVE_INFINITY

  constructor(private readonly services: AppUpdateServices) {
    super({ decision: null, isReady: false, dismissed: null, isUpdating: false, failureKey: null })
    this.own(services.files.isReady$.subscribe((isReady) => this.patch({ isReady })))
    const isMissing = () => this.state.decision?.priority === 'forced' && !this.state.isReady
    this.own(
      timer(minute, minute)
        .pipe(filter(isMissing))
        .subscribe(() => void services.files.find()),
    )
  }

  /**
   * Checks for a newer version. Unless `isStart`, does nothing within an hour after a successful check, or within a
   * minute after a failed one.
   */
  readonly check = async ({ isStart = false } = {}): Promise<void> => {
    const { releases, application, device, files, time } = this.services
    const now = time.now()
    const isRecent = (moment: number, span: number) => moment <= now && now - moment <= span
    if (!isStart && (isRecent(this.succeededAt, hour) || isRecent(this.triedAt, minute))) return
    this.triedAt = now
    const wanted = this.begin('check')
    const [installed, { platform }] = await Promise.all([application.load(), device.load()])
    const latest = await releases.getLatestRelease(installed, platform)
    if (!wanted() || !latest.ok) return
    this.succeededAt = now
    const decision = decideUpdate(installed, latest.value)
    this.patch({ decision, failureKey: null })
    // Does not wait for the files: over a slow line, it takes minutes until they are stored.
    if (decision.priority !== 'none') void files.find()
  }

  /** Checks because the user has asked for it. Shows the update even if they have dismissed it before. */
  readonly offer = (): Promise<void> => {
    this.patch({ dismissed: null })
    return this.check({ isStart: true })
  }

  readonly dismiss = (): void => this.patch({ dismissed: this.state.decision?.latest.versionName ?? null })

  /**
   * Starts the newer version. If its files cannot be fetched from the application's host, opens the download page
   * instead.
   */
  readonly update = async (): Promise<void> => {
    const { files, links } = this.services
    if (this.state.isUpdating) return
    this.patch({ isUpdating: true, failureKey: null })
    const isReady = this.state.isReady || (await files.find())
    if (isReady) {
      files.apply()
      // `apply` usually reloads the page at once. It is repeated, because an even newer version may have replaced the
      // stored one.
      this.own(timer(5000, 5000).subscribe(() => files.apply()))
    }
    const address = this.state.decision?.latest.downloadUrl.trim() ?? ''
    const hasPage = !isReady && address.startsWith('https://')
    const isOpened = hasPage && (await links.open(address))
    const failureKey = hasPage ? 'label.update_link_failed' : 'label.update_not_here_yet'
    this.patch({ isUpdating: isReady, failureKey: isReady || isOpened ? null : failureKey })
  }
}
