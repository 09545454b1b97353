import type { ClientErrorReport } from '@/domain/errors/client_error_report'

/**
 * Converts a report to the format of the platform service. `route` and `breadcrumbs` are empty, because the application
 * does not record them.
 */
export function clientErrorToJson({ app, device, ...report }: ClientErrorReport): Record<string, unknown> {
  return {
    fingerprint: report.fingerprint,
    level: report.level,
    message: report.message,
    exceptionType: report.exceptionType,
    stackTrace: report.stackTrace,
    origin: report.origin,
    isFatal: report.isFatal,
    appVersionName: app.versionName,
    appVersionCode: app.versionCode,
    packageName: app.packageName,
    flavor: app.flavor,
    platform: device.platform,
    osVersion: device.osVersion,
    deviceModel: device.model,
    manufacturer: device.manufacturer,
    locale: device.locale,
    isPhysicalDevice: device.isPhysicalDevice,
    accountId: report.accountId,
    route: '',
    occurredAt: report.occurredAt.toISOString(),
    occurrenceCount: report.occurrenceCount,
    context: report.context,
    breadcrumbs: [],
  }
}
