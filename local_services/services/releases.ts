import { digits, fields, oneOf } from '../frame/fields.ts'
import { readQuery, type Service } from '../frame/service.ts'

/** Tells clients which version is the latest: always their own. A test can order another answer as a fault. */
export const releases: Service = {
  path: '/platform/api/v1',
  start(http) {
    http.get('/AppVersions/check', (c) => {
      const { platform, versionCode } = readQuery(
        c,
        fields({
          platform: oneOf('android', 'ios', 'windows', 'macos', 'linux', 'web', 'unknown'),
          versionCode: digits,
        }),
      )
      return c.json({
        platform,
        clientVersionCode: versionCode,
        latestVersionName: '1.0.0',
        latestVersionCode: versionCode,
        minSupportedVersionCode: 1,
        releaseNotes: {},
        storeUrl: null,
        downloadUrl: null,
      })
    })
  },
}
