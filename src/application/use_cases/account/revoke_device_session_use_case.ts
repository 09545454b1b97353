/*
 * Revokes one device session on one of two paths: that of another device goes straight to the
 * repository, while the present one goes through endOwnSession.
 */
import type { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { DeviceSession } from '@/domain/entities/account/device_session'
import type { DeviceSessionRepository } from '@/domain/repositories/device_session_repository'
import { endOwnSession } from './own_session'

/** Signs a device out. False: the service has accepted it but not finished it. */
export class RevokeDeviceSessionUseCase extends AccountUseCase<boolean, DeviceSession> {
  constructor(
    private readonly sessions: DeviceSessionRepository,
    private readonly accounts: AuthStateManager,
  ) {
    super()
  }

  protected execute(session: DeviceSession) {
    // Wrapped in a function so that nothing is sent yet; endOwnSession receives it uncalled.
    const revoke = () => this.sessions.revoke(session)
    return session.isCurrent ? endOwnSession(this.accounts, revoke) : revoke()
  }
}
