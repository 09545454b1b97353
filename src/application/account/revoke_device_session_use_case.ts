import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { DeviceSession } from '@/domain/account/device_session'
import type { DeviceSessionRepository } from '@/domain/account/device_session_repository'
import type { AuthStateManager } from './auth_state_manager'
import { endOwnSession } from './own_session'

/** Signs a device out. Returns false if the service has accepted the request but not completed it yet. */
export class RevokeDeviceSessionUseCase extends AccountUseCase<boolean, DeviceSession> {
  constructor(
    private readonly sessions: DeviceSessionRepository,
    private readonly accounts: AuthStateManager,
  ) {
    super()
  }

  protected execute(session: DeviceSession) {
    const revoke = () => this.sessions.revoke(session)
    return session.isCurrent ? endOwnSession(this.accounts, revoke) : revoke()
  }
}
