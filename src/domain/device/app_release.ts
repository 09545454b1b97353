import type { InstalledAppInfo } from './installed_app_info'
import { isOlder, parseSemanticVersion } from './semantic_version'

/** The newest version of the application, as the platform service tells it. */
export interface AppVersionInfo {
  versionName: string
  /** Grows with each release; 0 when the service knows of none. */
  versionCode: number
  minSupportedVersionCode: number
  /** Where it can be had if not from the application's own host; may be empty. */
  downloadUrl: string
  /** By language. */
  releaseNotes: Readonly<Record<string, string>>
}

export type UpdatePriority = 'none' | 'flexible' | 'forced'

export interface UpdateDecision {
  priority: UpdatePriority
  installed: InstalledAppInfo
  latest: AppVersionInfo
}

/** Whether the build that runs may or must make room for the newest one. */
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

/** The notes in the language, or else in English, or else in whichever there is. */
export function releaseNotesIn(language: string, { releaseNotes }: AppVersionInfo): string {
  return releaseNotes[language] ?? releaseNotes.en ?? Object.values(releaseNotes)[0] ?? ''
}
