/*
 * Wires the storage of identity keys and encryption settings to the use cases that work on them.
 * The data stage registers two repositories, and the application stage builds the use cases on
 * top. Use cases that can change or check the registered key share one RegisteredKey, which holds
 * the publishing end of the domain event bus. E2eeKeyStore holds the stream end of the same bus,
 * and is the one service here that is built during the start instead of on first use.
 */
import { AccountHooks } from '@/application/abstractions/account_hooks'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { E2eeKeyStore } from '@/application/services/e2ee_key_store/e2ee_key_store'
import { BackupE2eeUseCase } from '@/application/use_cases/identity/backup_e2ee_use_case'
import { ChangeE2EEKeyUseCase } from '@/application/use_cases/identity/change_e2ee_key_use_case'
import { CheckIdentityStatusUseCase } from '@/application/use_cases/identity/check_identity_status_use_case'
import { GenerateAndRegisterIdentityUseCase } from '@/application/use_cases/identity/generate_and_register_identity_use_case'
import { GetCachedEndToEndEncryptionSettingUseCase } from '@/application/use_cases/identity/get_cached_end_to_end_encryption_setting_use_case'
import { GetEndToEndEncryptionSettingUseCase } from '@/application/use_cases/identity/get_end_to_end_encryption_setting_use_case'
import { RecoverOrResetIdentityUseCase } from '@/application/use_cases/identity/recover_or_reset_identity_use_case'
import { RegisteredKey } from '@/application/use_cases/identity/registered_key'
import { ResetIdentityUseCase } from '@/application/use_cases/identity/reset_identity_use_case'
import { RestorePrivateKeyUseCase } from '@/application/use_cases/identity/restore_private_key_use_case'
import { SaveEndToEndEncryptionSettingUseCase } from '@/application/use_cases/identity/save_end_to_end_encryption_setting_use_case'
import { CryptoService } from '@/domain/ports/crypto_service'
import { IdentityRepository } from '@/domain/repositories/identity_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { BackupKeyDerivation } from '@/infrastructure/adapters/crypto/backup_key_derivation'
import { CryptoServiceImpl } from '@/infrastructure/adapters/crypto/crypto_service_impl'
import { AppDatabase } from '@/infrastructure/data_sources/local/database/app_database'
import { UserSettingDao } from '@/infrastructure/data_sources/local/database/daos/user_setting_dao'
import { IdentityLocalDataSource } from '@/infrastructure/data_sources/local/secure_storage/identity_local_data_source'
import { IdentityRemoteDataSource } from '@/infrastructure/data_sources/remote/identity_remote_data_source'
import { IdentityRepositoryImpl } from '@/infrastructure/repositories/identity_repository_impl'
import { UserSettingRepositoryImpl } from '@/infrastructure/repositories/user_setting_repository_impl'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { Guard } from '../errors/guard'
import { AppHttpClient } from '../network/app_http_client'
import type { Subsystem } from './subsystem'

/** Identity keys, their backup, and the settings that each account keeps on this device. */
export const keys: Subsystem = {
  data(services) {
    // This repository has only a database behind it and no remote source. AppDatabase has to be
    // registered by the time the first setting is read or saved.
    services.registerLazySingleton(
      UserSettingRepository,
      () => new UserSettingRepositoryImpl(new UserSettingDao(services.get(AppDatabase)), services.get(Guard)),
    )
    // Joins the copy in SecureStorage with the server behind AppHttpClient. Neither data source is
    // registered by itself, so other services reach them through this repository.
    services.registerLazySingleton(
      IdentityRepository,
      () =>
        new IdentityRepositoryImpl(
          new IdentityLocalDataSource(services.get(SecureStorage)),
          new IdentityRemoteDataSource(services.get(AppHttpClient)),
          services.get(Guard),
        ),
    )
  },

  application(services) {
    // These helpers look a service up each time they are called. The factories call them on first
    // use, so the order of the registrations below does not matter. The direct call to
    // identities() for the key store is the exception: it needs the data stage to be complete.
    const identities = () => services.get(IdentityRepository)
    const crypto = () => services.get(CryptoService)
    const registeredKey = () => services.get(RegisteredKey)
    const settings = () => services.get(UserSettingRepository)

    services.registerLazySingleton(CryptoService, () => new CryptoServiceImpl(new BackupKeyDerivation()))
    // Being a singleton, it is the same object in each use case that takes it: generating,
    // restoring, resetting, backing up and changing a key.
    services.registerLazySingleton(
      RegisteredKey,
      () => new RegisteredKey(identities(), crypto(), services.get(DomainEventPublisher)),
    )
    services.registerLazySingleton(
      GenerateAndRegisterIdentityUseCase,
      () => new GenerateAndRegisterIdentityUseCase(identities(), crypto(), registeredKey()),
    )
    services.registerLazySingleton(
      RestorePrivateKeyUseCase,
      () => new RestorePrivateKeyUseCase(identities(), crypto(), registeredKey()),
    )
    services.registerLazySingleton(
      ResetIdentityUseCase,
      () => new ResetIdentityUseCase(identities(), crypto(), registeredKey()),
    )
    // SaveEndToEndEncryptionSettingUseCase is registered further down. That works because this
    // factory runs only after the whole stage function has passed, when somebody first asks for
    // the use case.
    services.registerLazySingleton(
      RecoverOrResetIdentityUseCase,
      () =>
        new RecoverOrResetIdentityUseCase(
          services.get(RestorePrivateKeyUseCase),
          services.get(ResetIdentityUseCase),
          services.get(SaveEndToEndEncryptionSettingUseCase),
        ),
    )
    services.registerLazySingleton(
      BackupE2eeUseCase,
      () => new BackupE2eeUseCase(identities(), registeredKey()),
    )
    services.registerLazySingleton(
      ChangeE2EEKeyUseCase,
      () => new ChangeE2EEKeyUseCase(identities(), crypto(), registeredKey()),
    )
    services.registerLazySingleton(
      CheckIdentityStatusUseCase,
      () => new CheckIdentityStatusUseCase(identities()),
    )
    // Saving goes to the settings in the local database, the same place that
    // GetCachedEndToEndEncryptionSettingUseCase reads from.
    services.registerLazySingleton(
      SaveEndToEndEncryptionSettingUseCase,
      () => new SaveEndToEndEncryptionSettingUseCase(settings()),
    )
    // Unlike the cached variant below, this one asks the IdentityRepository, which also has a
    // remote source. The two can therefore give different answers.
    services.registerLazySingleton(
      GetEndToEndEncryptionSettingUseCase,
      () => new GetEndToEndEncryptionSettingUseCase(identities()),
    )
    services.registerLazySingleton(
      GetCachedEndToEndEncryptionSettingUseCase,
      () => new GetCachedEndToEndEncryptionSettingUseCase(settings()),
    )
    // Made at once, so that it hears of every key change.
    const keyStore = new E2eeKeyStore(identities(), services.get(DomainEventStream))
    // Registers the object made above and not a factory, so that the store that listens to events
    // is also the one that callers get. A second instance would miss the events from before it was
    // made.
    services.registerSingleton(E2eeKeyStore, keyStore)
    // AccountHooks is looked up at once and must be registered before this line runs. The hook
    // passes on the id of the account that logged out, so clearing is asked for that account
    // alone, and it returns the result of clearAccount to whoever runs the hooks.
    services.get(AccountHooks).loggedOut.push((accountId) => keyStore.clearAccount(accountId))
  },
}
