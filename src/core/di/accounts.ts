import { AccountHooks } from '@/application/abstractions/account_hooks'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { TokenRefreshService } from '@/application/abstractions/token_refresh_service'
import { AccountDeactivationNotice } from '@/application/services/account_deactivation_notice'
import { AuthStateManagerImpl } from '@/application/services/auth_state_manager/auth_state_manager_impl'
import { DeviceSessionRepository } from '@/domain/repositories/device_session_repository'
import { TokenRepository } from '@/domain/repositories/token_repository'
import { UserAccountRepository } from '@/domain/repositories/user_account_repository'
import { UserPreferencesRepository } from '@/domain/repositories/user_preferences_repository'
import { TokenRefreshServiceImpl } from '@/infrastructure/adapters/token_refresh_service/token_refresh_service_impl'
import { securityService } from '@/infrastructure/configs/service_addresses'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { UserAccountDao } from '@/infrastructure/data_sources/local/database/daos/user_account_dao'
import { DeviceSessionRemoteDataSource } from '@/infrastructure/data_sources/remote/device_session_remote_data_source'
import { DeviceSessionRepositoryImpl } from '@/infrastructure/repositories/device_session_repository_impl'
import { TokenRepositoryImpl } from '@/infrastructure/repositories/token_repository_impl'
import { UserAccountRepositoryImpl } from '@/infrastructure/repositories/user_account_repository_impl'
import { HttpEngine } from '@/platform/http/http_engine'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { ErrorSink } from '../errors/error_sink'
import { Guard } from '../errors/guard'
import { AppHttpClient } from '../network/app_http_client'
import { retryEngine } from './foundation'
import type { Subsystem } from './subsystem'

/** The accounts that are signed in on this device, and their tokens. */
export const accounts: Subsystem = {
  foundation(services) {
    services.registerSingleton(AccountHooks, new AccountHooks())
  },

  data(services) {
    const guard = () => services.get(Guard)
    services.registerLazySingleton(
      TokenRepository,
      () => new TokenRepositoryImpl(services.get(SecureStorage), guard()),
    )
    services.registerLazySingleton(
      UserAccountRepository,
      () => new UserAccountRepositoryImpl(new UserAccountDao(services.get(AppDatabase)), guard()),
    )
    services.registerLazySingleton(
      DeviceSessionRepository,
      () =>
        new DeviceSessionRepositoryImpl(
          new DeviceSessionRemoteDataSource(services.get(AppHttpClient)),
          guard(),
        ),
    )
  },

  async application(services) {
    const manager = new AuthStateManagerImpl(
      services.get(TokenRepository),
      services.get(UserAccountRepository),
      services.get(UserPreferencesRepository),
      services.get(AccountHooks),
    )
    // The first screen of somebody who never signed in does not wait for the database.
    if ((await services.get(TokenRepository).getUserIds()).length > 0) {
      // Ends the start when the database cannot be opened: otherwise nobody would seem to be signed in.
      await services.get(AppDatabase).first('SELECT 1')
      await manager.initialize()
    }
    services.registerSingleton(AuthStateManager, manager)

    const deactivation = new AccountDeactivationNotice()
    services.registerSingleton(AccountDeactivationNotice, deactivation)
    services.registerSingleton(
      TokenRefreshService,
      new TokenRefreshServiceImpl(
        services.get(HttpEngine, retryEngine),
        () => securityService`User/RefreshToken`.href,
        manager,
        services.get(ErrorSink),
        deactivation,
      ),
    )
  },
}
