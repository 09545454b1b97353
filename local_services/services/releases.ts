import { digits, fields, oneOf } from '../frame/fields.ts'
import { readQuery, type Service } from '../frame/service.ts'

/** Which version of the client is current: always the one that asks. A test orders another answer as a fault. */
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
