import { expect, it } from 'vitest'
import { CancellationToken } from '@/core/network/cancellation_token'
import { unknownDevice } from '@/domain/device/device_snapshot'
import type { Report } from '@/domain/help/help_submission'
import { type ClientCase, fakeService } from '@/infrastructure/http/test/fake_service'
import { HelpRemoteDataSource } from './help_remote_data_source'

const { http, check } = fakeService()
const application = {
  load: async () => ({ versionName: '1.2.0', versionCode: 1, packageName: '', flavor: '' }),
}
const device = { ...unknownDevice, platform: 'android' } as const
const help = new HelpRemoteDataSource(http, application, { current: device, load: async () => device })
const cancelToken = new CancellationToken()
const options = { submissionKey: 'key', cancelToken }
const evidence = { messageType: 'Image', contentType: 'image/jpeg', bytes: new Uint8Array(3) } as const

const profileReport: Report = {
  description: '',
  reason: 'Spam',
  type: 'PersonalProfile',
  targetUserId: 'u1',
  categoryId: null,
  targetRole: null,
  messageId: null,
  observedRevision: null,
  observedSentAtUtc: null,
}

it.each<[string, ClientCase]>([
  [
    'a support request contains the version and the platform',
    {
      call: () => help.requestSupport({ type: 'Problem', subject: 's', description: 'd' }, options),
      request: 'POST /platform/api/v1/Help/support',
      body: {
        type: 'Problem',
        subject: 's',
        description: 'd',
        submissionKey: 'key',
        appVersion: '1.2.0',
        clientPlatform: 'android',
      },
    },
  ],
  [
    'a report contains its empty fields, too',
    {
      call: () => help.report(profileReport, options),
      request: 'POST /platform/api/v1/Help/reports',
      body: { ...profileReport, submissionKey: 'key' },
    },
  ],
  [
    'a page of the history',
    {
      call: () => help.getHistory('reports', 2, cancelToken),
      request: 'GET /platform/api/v1/Help/reports?page=2',
      answer: {
        items: [{ type: 'Message', subject: null, status: 'Pending', createdAtUtc: '2026-01-02T03:04:05Z' }],
        hasMore: 'true',
      },
      result: {
        items: [
          { type: 'Message', subject: null, status: 'Pending', createdAt: new Date('2026-01-02T03:04:05Z') },
        ],
        hasMore: false,
      },
    },
  ],
  [
    'evidence that the service already has',
    {
      call: () => help.announceEvidence(evidence, options),
      request: 'POST /file/api/v1/report-evidence',
      body: { submissionKey: 'key', messageType: 'Image', contentType: 'image/jpeg', size: 3 },
      answer: { fileId: 'f1', uploadUrl: 7 },
      result: { fileId: 'f1', uploadUrl: null },
    },
  ],
])('%s', (_, expected) => check(expected))

it('sends no evidence to an insecure address', () => {
  expect(() => help.sendEvidence('http://elsewhere.example/', evidence, cancelToken)).toThrow(RangeError)
})
