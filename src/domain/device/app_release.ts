import type { InstalledAppInfo } from './installed_app_info'
import { isOlder, parseSemanticVersion } from './semantic_version'

/** The newest version of the application, according to the platform service. */
export interface AppVersionInfo {
  versionName: string
  /** Grows with each release; 0 when the service knows of none. */
  versionCode: number
  minSupportedVersionCode: number
  /** The download page, for when the new files cannot be fetched from the application's own host. May be empty. */
  downloadUrl: string
  /** By language code. */
  releaseNotes: Readonly<Record<string, string>>
}

export type UpdatePriority = 'none' | 'flexible' | 'forced'

export interface UpdateDecision {
  priority: UpdatePriority
  installed: InstalledAppInfo
  latest: AppVersionInfo
}

/** Decides whether the running version can or must be updated to the newest one. */
export function decideUpdate(installed: InstalledAppInfo, latest: AppVersionInfo): UpdateDecision {
  return { priority: priorityOf(installed, latest), installed, latest }
}

function priorityOf(installed: InstalledAppInfo, latest: AppVersionInfo): UpdatePriority {
  if (latest.versionCode <= 0) return 'none'
  if (latest.minSupportedVersionCode > installed.versionCode) return 'forced'
  if (latest.versionCode !== installed.versionCode) {
    return latest.versionCode > installed.versionCode ? 'flexible' : 'none'
  }
  const [running, newest] = [installed, latest].map(({ versionName }) => parseSemanticVersion(versionName))
  return running && newest && isOlder(running, newest) ? 'flexible' : 'none'
}

/** Returns the notes in the given language, otherwise in English or in any other. */
export function releaseNotesIn(language: string, { releaseNotes }: AppVersionInfo): string {
  return releaseNotes[language] ?? releaseNotes.en ?? Object.values(releaseNotes)[0] ?? ''
}
