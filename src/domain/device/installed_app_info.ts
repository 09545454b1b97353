/** The build that is running. */
export interface InstalledAppInfo {
  versionName: string
  versionCode: number
  packageName: string
  flavor: string
}
