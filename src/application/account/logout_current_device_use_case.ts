import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { DeviceSessionRepository } from '@/domain/account/device_session_repository'
import type { AuthStateManager } from './auth_state_manager'
import { endOwnSession } from './own_session'

export class LogoutCurrentDeviceUseCase extends AccountUseCase<boolean> {
  constructor(
    private readonly sessions: DeviceSessionRepository,
    private readonly accounts: AuthStateManager,
  ) {
    super()
  }

  protected execute() {
    return endOwnSession(this.accounts, () => this.sessions.logoutCurrent())
  }
}
