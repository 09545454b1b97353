import { expect, it } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { unknownDevice } from '@/domain/device/device_snapshot'
import type { ClientErrorReport } from '@/domain/errors/client_error_report'
import { ErrorReportQueueService } from './error_report_queue_service'

function report(fingerprint: string, accountId: string | null = null): ClientErrorReport {
  return {
    fingerprint,
    level: 'error',
    message: '',
    exceptionType: 'Error',
    stackTrace: '',
    origin: 'here',
    isFatal: false,
    app: { versionName: '1.0.0', versionCode: 1, packageName: 'app', flavor: 'production' },
    device: unknownDevice,
    accountId,
    occurredAt: new Date(0),
    occurrenceCount: 1,
    context: {},
  }
}

/** A fake service. Its answer to single reports is passed to `deliver`; each batch waits until `answer` is called. */
function setUp() {
  const batches: { reports: string[]; sentAs: string | null; answer: (result: Result<void>) => void }[] = []
  const service = {
    single: success() as Result<void>,
    report: async () => service.single,
    reportBatch: (reports: readonly ClientErrorReport[]) =>
      new Promise<Result<void>>((answer) => {
        const counted = reports.map(({ fingerprint, occurrenceCount }) => `${fingerprint}×${occurrenceCount}`)
        batches.push({ reports: counted, sentAs: AccountContext.currentIdOrNull, answer })
      }),
  }
  const queue = new ErrorReportQueueService(service)
  const deliver = async (single: Result<void>, ...reports: ClientErrorReport[]) => {
    service.single = single
    for (const item of reports) await queue.deliver(item)
  }
  return { batches, deliver }
}

const offline = failed(new NetworkFailure())
const numbered = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => report(`f${from + index}`))

it('keeps reports that could not be sent, merges equal ones, and sends them after the next report that gets through', async () => {
  const { batches, deliver } = setUp()
  await deliver(offline, report('a'), report('b', 'account'), report('a'), report('a'))
  await deliver(success(), report('c'))
  expect(batches).toMatchObject([{ reports: ['a×3', 'b×1'], sentAs: 'account' }])
})

it('drops a report that the service has rejected', async () => {
  const { batches, deliver } = setUp()
  await deliver(failed(new ValidationFailure()), report('a'))
  await deliver(success(), report('b'))
  expect(batches).toEqual([])
})

it('keeps the newest 30 reports, even if a failed batch returns to the queue after newer ones', async () => {
  const { batches, deliver } = setUp()
  await deliver(offline, ...numbered(1, 31))
  await deliver(success(), report('x'), report('x'))
  expect(batches).toHaveLength(1)
  expect(batches[0]?.reports.at(0)).toBe('f2×1')

  await deliver(offline, ...numbered(32, 58))
  batches[0]?.answer(offline)
  await deliver(success(), report('x'))
  expect(batches[1]?.reports).toEqual(numbered(29, 58).map(({ fingerprint }) => `${fingerprint}×1`))
})
