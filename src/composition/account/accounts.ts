import { AccountDeactivationNotice } from '@/application/account/account_deactivation_notice'
import { AccountHooks } from '@/application/account/account_hooks'
import { AccountSafeguards } from '@/application/account/account_safeguards'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { AuthStateManagerImpl } from '@/application/account/auth_state_manager_impl'
import { LogoutCurrentDeviceUseCase } from '@/application/account/logout_current_device_use_case'
import { TokenRefreshService } from '@/application/account/token_refresh_service'
import { retryEngine } from '@/composition/start/foundation'
import type { Subsystem } from '@/composition/subsystem'
import { ErrorSink } from '@/core/errors/error_sink'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { DeviceSessionRepository } from '@/domain/account/device_session_repository'
import { TokenRepository } from '@/domain/account/token_repository'
import { UserAccountRepository } from '@/domain/account/user_account_repository'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { DeviceSessionRemoteDataSource } from '@/infrastructure/account/device_session_remote_data_source'
import { TokenRefreshServiceImpl } from '@/infrastructure/account/token_refresh_service_impl'
import { TokenRepositoryImpl } from '@/infrastructure/account/token_repository_impl'
import { UserAccountDao } from '@/infrastructure/account/user_account_dao'
import { UserAccountRepositoryImpl } from '@/infrastructure/account/user_account_repository_impl'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { OpenChangeStore } from '@/infrastructure/http/open_change_store'
import { OpenChanges } from '@/infrastructure/http/open_changes'
import { securityService } from '@/infrastructure/http/service_addresses'
import { UserSettingDao } from '@/infrastructure/settings/user_setting_dao'
import { UserSettingRepositoryImpl } from '@/infrastructure/settings/user_setting_repository_impl'
import { HttpEngine } from '@/platform/http/http_engine'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'

/** The accounts that are signed in on this device, with their tokens and settings. */
export const accounts: Subsystem = {
  register(services) {
    services.addClass(AccountHooks)
    services.addClass(AccountDeactivationNotice)
    services.addClass(UserAccountDao, AppDatabase)
    services.addClass(UserSettingDao, AppDatabase)
    services.addClass(OpenChangeStore, SecureStorage, AuthStateManager)
    services.addClass(OpenChanges, OpenChangeStore)
    services.add(
      UserSettingRepository,
      (get) => new UserSettingRepositoryImpl(get(UserSettingDao), get(Guard)),
    )
    services.addClass(AccountSafeguards, UserSettingRepository)
    services.addClass(DeviceSessionRemoteDataSource, AppHttpClient)
    services.add(TokenRepository, (get) => new TokenRepositoryImpl(get(SecureStorage), get(Guard)))
    services.add(
      UserAccountRepository,
      (get) => new UserAccountRepositoryImpl(get(UserAccountDao), get(Guard)),
    )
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
    services.add(AuthStateManager, (get) => get(AuthStateManagerImpl))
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
    // If nobody is signed in, the first screen does not wait for the database.
    const isKnown = get(UserPreferencesRepository).lastUserId !== null
    if (!isKnown && (await get(TokenRepository).getUserIds()).length === 0) return
    await Promise.all([
      // Ends the start if the database cannot be opened. Otherwise it would look as if nobody were signed in.
      get(AppDatabase).first('SELECT 1'),
      get(AuthStateManagerImpl).initialize(),
    ])
  },
}
