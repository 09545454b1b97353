import type { ErrorContext } from '@/core/errors/error_sink'
import type { DeviceSnapshot } from '@/domain/device/device_snapshot'
import type { InstalledAppInfo } from '@/domain/device/installed_app_info'

/** One fault of the client, with all that its developers learn about it. */
export interface ClientErrorReport {
  /** Equal for repetitions of the same fault. */
  fingerprint: string
  level: 'warning' | 'error'
  message: string
  exceptionType: string
  stackTrace: string
  /** Where it was caught. */
  origin: string
  isFatal: boolean
  app: InstalledAppInfo
  device: DeviceSnapshot
  accountId: string | null
  /** The first time. */
  occurredAt: Date
  occurrenceCount: number
  context: ErrorContext
}
