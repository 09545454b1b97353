import { it } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import { unknownDevice } from '@/domain/device/device_snapshot'
import type { ClientErrorReport } from '@/domain/errors/client_error_report'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { PlatformRemoteDataSource } from './platform_remote_data_source'

const { http, check } = fakeService()
const platform = new PlatformRemoteDataSource(http)

const report: ClientErrorReport = {
  fingerprint: 'TypeError-00000000',
  level: 'error',
  message: 'TypeError: broken',
  exceptionType: 'TypeError',
  stackTrace: 'at load (main.js:1:1)',
  origin: 'Guard:ChatRepository.load',
  isFatal: false,
  app: { versionName: '1.0.0', versionCode: 12, packageName: 'app', flavor: 'production' },
  device: { ...unknownDevice, platform: 'android', osVersion: '15', model: 'phone' },
  accountId: 'u1',
  occurredAt: new Date(0),
  occurrenceCount: 2,
  context: { batchSize: '3' },
}
const sentReport = {
  fingerprint: 'TypeError-00000000',
  level: 'error',
  message: 'TypeError: broken',
  exceptionType: 'TypeError',
  stackTrace: 'at load (main.js:1:1)',
  origin: 'Guard:ChatRepository.load',
  isFatal: false,
  appVersionName: '1.0.0',
  appVersionCode: 12,
  packageName: 'app',
  flavor: 'production',
  platform: 'android',
  osVersion: '15',
  deviceModel: 'phone',
  manufacturer: '',
  locale: 'en',
  isPhysicalDevice: true,
  accountId: 'u1',
  route: '',
  occurredAt: '1970-01-01T00:00:00.000Z',
  occurrenceCount: 2,
  context: { batchSize: '3' },
  breadcrumbs: [],
}

it.each<ClientCase>([
  {
    call: () => platform.reportError(report),
    request: 'POST /platform/api/v1/ClientErrors',
    anonymous: true,
    body: sentReport,
  },
  {
    call: () => AccountContext.run('u1', () => platform.reportErrorBatch([report, report])),
    request: 'POST /platform/api/v1/ClientErrors/batch',
    body: { items: [sentReport, sentReport] },
  },
  {
    call: () => AccountContext.run('u1', () => platform.getLatestRelease(report.app, 'android')),
    request: 'GET /platform/api/v1/AppVersions/check?platform=android&versionCode=12',
    anonymous: true,
    answer: { latestVersionCode: '13', minSupportedVersionCode: 'x', releaseNotes: { fa: 5 }, storeUrl: 'x' },
    result: {
      versionName: '0.0.0',
      versionCode: 13,
      minSupportedVersionCode: 0,
      releaseNotes: { fa: '5' },
      downloadUrl: '',
    },
  },
])('$request', check)
