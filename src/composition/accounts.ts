/*
 * Registers what keeps sign-ins on this device: storage for users, settings and tokens, the device
 * sessions on the server, the auth state and the token refresh. Most entries are factories that
 * receive their dependencies from the container. The auth state manager and the token refresh
 * service are each reachable under both an abstraction and a concrete class. At the start, stored
 * user ids decide whether anything has to be restored. If so, the database has to answer a query
 * before the auth state is initialized.
 */
import { AccountHooks } from '@/application/abstractions/account_hooks'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { TokenRefreshService } from '@/application/abstractions/token_refresh_service'
import { AccountDeactivationNotice } from '@/application/services/account_deactivation_notice'
import { AuthStateManagerImpl } from '@/application/services/auth_state_manager/auth_state_manager_impl'
import { LogoutCurrentDeviceUseCase } from '@/application/use_cases/account/logout_current_device_use_case'
import { ErrorSink } from '@/core/errors/error_sink'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { DeviceSessionRepository } from '@/domain/repositories/device_session_repository'
import { TokenRepository } from '@/domain/repositories/token_repository'
import { UserAccountRepository } from '@/domain/repositories/user_account_repository'
import { UserPreferencesRepository } from '@/domain/repositories/user_preferences_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { TokenRefreshServiceImpl } from '@/infrastructure/adapters/token_refresh_service/token_refresh_service_impl'
import { securityService } from '@/infrastructure/configs/service_addresses'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { UserAccountDao } from '@/infrastructure/data_sources/local/database/daos/user_account_dao'
import { UserSettingDao } from '@/infrastructure/data_sources/local/database/daos/user_setting_dao'
import { DeviceSessionRemoteDataSource } from '@/infrastructure/data_sources/remote/device_session_remote_data_source'
import { TokenRepositoryImpl } from '@/infrastructure/repositories/token_repository_impl'
import { UserAccountRepositoryImpl } from '@/infrastructure/repositories/user_account_repository_impl'
import { UserSettingRepositoryImpl } from '@/infrastructure/repositories/user_setting_repository_impl'
import { HttpEngine } from '@/platform/http/http_engine'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { retryEngine } from './foundation'
import type { Subsystem } from './subsystem'

/** The accounts that are signed in on this device, their tokens and what each has set here. */
export const accounts: Subsystem = {
  // The order of these entries does not follow their dependencies: the logout use case names
  // AuthStateManager before that key is added. So dependencies have to be looked up when something
  // is resolved, not while it is registered.
  register(services) {
    services.addClass(AccountHooks)
    services.addClass(AccountDeactivationNotice)
    services.addClass(UserAccountDao, AppDatabase)
    services.addClass(UserSettingDao, AppDatabase)
    services.add(
      UserSettingRepository,
      (get) => new UserSettingRepositoryImpl(get(UserSettingDao), get(Guard)),
    )
    services.addClass(DeviceSessionRemoteDataSource, AppHttpClient)
    services.add(TokenRepository, (get) => new TokenRepositoryImpl(get(SecureStorage), get(Guard)))
    services.add(
      UserAccountRepository,
      (get) => new UserAccountRepositoryImpl(get(UserAccountDao), get(Guard)),
    )
    // The remote data source itself serves as the repository here, wrapped by guarded. There is no
    // separate implementation class, so its methods have to fit what DeviceSessionRepository
    // declares.
    services.add(DeviceSessionRepository, (get) =>
      guarded('DeviceSessionRepository', get(DeviceSessionRemoteDataSource), get(Guard)),
    )
    services.addClass(LogoutCurrentDeviceUseCase, DeviceSessionRepository, AuthStateManager)
    services.addClass(
      AuthStateManagerImpl,
      TokenRepository,
      UserAccountRepository,
      UserPreferencesRepository,
      AccountHooks,
    )
    // Leads the abstraction to the concrete registration instead of constructing a second manager.
    // The start below initializes the manager through its concrete key, while the logout use case
    // and the token refresh ask for the abstract one.
    services.add(AuthStateManager, (get) => get(AuthStateManagerImpl))
    // Written as a factory because two arguments are not plain container keys: the engine is
    // picked by the name retryEngine, and the address is a function that is evaluated when the
    // service calls it.
    services.add(
      TokenRefreshServiceImpl,
      (get) =>
        new TokenRefreshServiceImpl(
          get(HttpEngine, retryEngine),
          () => securityService`User/RefreshToken`.href,
          get(AuthStateManager),
          get(ErrorSink),
          get(AccountDeactivationNotice),
        ),
    )
    services.add(TokenRefreshService, (get) => get(TokenRefreshServiceImpl))
  },

  async start(get) {
    // The first screen of somebody who never signed in does not wait for the database.
    if ((await get(TokenRepository).getUserIds()).length === 0) return
    // Ends the start when the database cannot be opened: otherwise nobody would seem to be signed in.
    await get(AppDatabase).first('SELECT 1')
    // Runs last, after the token storage has reported at least one user and the database has
    // answered. A rejection in either earlier step leaves the auth state uninitialized and rejects
    // the start.
    await get(AuthStateManagerImpl).initialize()
  },
}
