import type { CapturedError } from '@/core/errors/default_error_sink'
import { type Result, success } from '@/core/errors/result'
import { UseCase } from '@/core/use_cases/use_case'
import type { AppInfoProvider } from '@/domain/device/app_info_provider'
import type { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { fingerprintError } from '@/domain/errors/error_fingerprint'
import { deviceTime } from '@/platform/calendar/device_time'
import { describeError } from './describe_error'
import type { ErrorReportQueueService } from './error_report_queue_service'

export class ReportClientErrorUseCase extends UseCase<void, CapturedError> {
  constructor(
    private readonly reports: ErrorReportQueueService,
    private readonly appInfo: AppInfoProvider,
    private readonly deviceInfo: DeviceInfoProvider,
  ) {
    super()
  }

  async call({ error, ...captured }: CapturedError): Promise<Result<void>> {
    const description = describeError(error)
    const { exceptionType, message, stackTrace } = description
    await this.reports.deliver({
      ...captured,
      ...description,
      fingerprint: fingerprintError(exceptionType, message, stackTrace),
      device: this.deviceInfo.current,
      occurredAt: deviceTime(),
      occurrenceCount: 1,
      app: await this.appInfo.load(),
    })
    return success()
  }
}
