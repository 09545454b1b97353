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

/** The route of the screen that lets nobody past. */
export const forcedUpdateName = 'forced update'

export interface AppUpdateState {
  readonly decision: UpdateDecision | null
  /** The files of a newer version are on the phone. */
  readonly isReady: boolean
  /** The version that the user has put off. */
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
 * What must be shown. A version that is too old locks nobody out before a newer one is on the phone: until then it
 * can be used, and the phone goes on looking.
 */
export function shownUpdate({ decision, isReady, dismissed }: AppUpdateState): 'forced' | 'flexible' | null {
  if (!decision || decision.priority === 'none') return null
  if (decision.priority === 'forced' && isReady) return 'forced'
  return dismissed === decision.latest.versionName ? null : 'flexible'
}

/** Whether the application is out of date: what the platform service says, and which files have come. */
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

  /** At the start; later no more than once in an hour, or in a minute after a failure. */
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
    // Not awaited: over a slow line, it takes minutes until the files are stored.
    if (decision.priority !== 'none') void files.find()
  }

  /** Checks because the user has asked for it. Shows the update even if they have dismissed it before. */
  readonly offer = (): Promise<void> => {
    this.patch({ dismissed: null })
    return this.check({ isStart: true })
  }

  readonly dismiss = (): void => this.patch({ dismissed: this.state.decision?.latest.versionName ?? null })

  /** Starts the newer version. Only where its files do not come from the host, the download page opens. */
  readonly update = async (): Promise<void> => {
    const { files, links } = this.services
    if (this.state.isUpdating) return
    this.patch({ isUpdating: true, failureKey: null })
    const isReady = this.state.isReady || (await files.find())
    if (isReady) {
      files.apply()
      // The page begins anew any moment. A still newer version can have come in between.
      this.own(timer(5000, 5000).subscribe(() => files.apply()))
    }
    const address = this.state.decision?.latest.downloadUrl.trim() ?? ''
    const hasPage = !isReady && address.startsWith('https://')
    const isOpened = hasPage && (await links.open(address))
    const failureKey = hasPage ? 'label.update_link_failed' : 'label.update_not_here_yet'
    this.patch({ isUpdating: isReady, failureKey: isReady || isOpened ? null : failureKey })
  }
}
