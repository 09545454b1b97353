import type { ErrorContext } from '@/core/errors/error_sink'
import type { DeviceSnapshot } from '@/domain/device/device_snapshot'
import type { InstalledAppInfo } from '@/domain/device/installed_app_info'

/** An error in the client, with everything that its developers learn about it. */
export interface ClientErrorReport {
  /** Equal for repetitions of the same error. */
  fingerprint: string
  level: 'warning' | 'error'
  message: string
  exceptionType: string
  stackTrace: string
  /** Where the error was caught. */
  origin: string
  isFatal: boolean
  app: InstalledAppInfo
  device: DeviceSnapshot
  accountId: string | null
  /** When the first of the counted occurrences happened. */
  occurredAt: Date
  occurrenceCount: number
  context: ErrorContext
}
