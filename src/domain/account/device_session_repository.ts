import type { Result } from '@/core/errors/result'
import type { DeviceSession, DeviceSessionPage } from './device_session'

/** Where the account is signed in. Signing out answers false when the service will finish it later. */
export abstract class DeviceSessionRepository {
  abstract list(cursor: string | null): Promise<Result<DeviceSessionPage>>
  abstract revoke(session: DeviceSession): Promise<Result<boolean>>
  abstract logoutCurrent(): Promise<Result<boolean>>
}
