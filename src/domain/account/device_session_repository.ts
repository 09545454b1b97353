import type { Result } from '@/core/errors/result'
import type { DeviceSession, DeviceSessionPage } from './device_session'

/**
 * The devices on which the account is signed in. `revoke` and `logoutCurrent` return false if the service will finish
 * the sign-out later.
 */
export abstract class DeviceSessionRepository {
  abstract list(cursor: string | null): Promise<Result<DeviceSessionPage>>
  abstract revoke(session: DeviceSession): Promise<Result<boolean>>
  abstract logoutCurrent(): Promise<Result<boolean>>
}
