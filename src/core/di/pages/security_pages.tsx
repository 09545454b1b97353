/*
 * Builds the page that lists the device sessions of one user. The shared services are looked up
 * when the page is built, while the cubit and its use cases are made later, inside a factory that
 * the page receives.
 */
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { ListDeviceSessionsUseCase } from '@/application/use_cases/account/list_device_sessions_use_case'
import { RevokeDeviceSessionUseCase } from '@/application/use_cases/account/revoke_device_session_use_case'
import { DeviceSessionRepository } from '@/domain/repositories/device_session_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { DeviceSessionsCubit } from '@/presentation/features/settings/security/device_sessions_cubit'
import { DeviceSessionsPage } from '@/presentation/features/settings/security/pages/device_sessions_page'

export function buildSessions(services: ServiceLocator, userId: string) {
  const accounts = services.get(AuthStateManager)
  const sessions = services.get(DeviceSessionRepository)
  // Each call gives a new cubit with new use cases, over the same repository and AuthStateManager.
  const createCubit = () =>
    new DeviceSessionsCubit(
      userId,
      accounts,
      new ListDeviceSessionsUseCase(sessions),
      new RevokeDeviceSessionUseCase(sessions, accounts),
    )
  return <DeviceSessionsPage createCubit={createCubit} />
}
