/*
 * Fetches the account's device sessions a page at a time: the cursor goes to the repository as it
 * is, and the repository's result comes back unchanged.
 */
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { DeviceSessionPage } from '@/domain/entities/account/device_session'
import type { DeviceSessionRepository } from '@/domain/repositories/device_session_repository'

/** One page of sessions; null asks for the first one. */
export class ListDeviceSessionsUseCase extends AccountUseCase<DeviceSessionPage, string | null> {
  constructor(private readonly sessions: DeviceSessionRepository) {
    super()
  }

  protected execute(cursor: string | null) {
    return this.sessions.list(cursor)
  }
}
