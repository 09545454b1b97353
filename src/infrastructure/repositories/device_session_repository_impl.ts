import type { Guard } from '@/core/errors/guard'
import type { DeviceSession } from '@/domain/entities/account/device_session'
import { DeviceSessionRepository } from '@/domain/repositories/device_session_repository'
import type { DeviceSessionRemoteDataSource } from '@/infrastructure/data_sources/remote/device_session_remote_data_source'

export class DeviceSessionRepositoryImpl extends DeviceSessionRepository {
  constructor(
    private readonly remote: DeviceSessionRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  list(cursor: string | null) {
    return this.guard.runAsync(() => this.remote.list(cursor), { context: 'DeviceSessions.list' })
  }

  revoke(session: DeviceSession) {
    return this.guard.runAsync(() => this.remote.revoke(session), { context: 'DeviceSessions.revoke' })
  }

  logoutCurrent() {
    return this.guard.runAsync(() => this.remote.logoutCurrent(), { context: 'DeviceSessions.logout' })
  }
}
