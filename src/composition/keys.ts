/*
 * Wires up the identity keys: storage and network sources feed one repository, and the key store,
 * `RegisteredKey` and the use cases are built on top of it. `register` only says how each service
 * is made; `start` then creates the key store and ties it to logout. The secure storage, HTTP
 * client, guard, event services, account hooks and user settings are not registered here, so
 * another part of the composition has to supply them before they are looked up.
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
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { CryptoService } from '@/domain/ports/crypto_service'
import { IdentityRepository } from '@/domain/repositories/identity_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { BackupKeyDerivation } from '@/infrastructure/adapters/crypto/backup_key_derivation'
import { CryptoServiceImpl } from '@/infrastructure/adapters/crypto/crypto_service_impl'
import { IdentityLocalDataSource } from '@/infrastructure/data_sources/local/secure_storage/identity_local_data_source'
import { IdentityRemoteDataSource } from '@/infrastructure/data_sources/remote/identity_remote_data_source'
import { IdentityRepositoryImpl } from '@/infrastructure/repositories/identity_repository_impl'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import type { Subsystem } from './subsystem'

/** Identity keys and their backup. */
export const keys: Subsystem = {
  register(services) {
    services.addClass(IdentityLocalDataSource, SecureStorage)
    services.addClass(IdentityRemoteDataSource, AppHttpClient)
    // A factory is needed because the key and the created class differ: callers ask for
    // `IdentityRepository` and get the implementation, which joins the local and the remote
    // source.
    services.add(
      IdentityRepository,
      (get) =>
        new IdentityRepositoryImpl(get(IdentityLocalDataSource), get(IdentityRemoteDataSource), get(Guard)),
    )
    // The key derivation is created inline and has no registration of its own, so it can be
    // reached only through the crypto service.
    services.add(CryptoService, () => new CryptoServiceImpl(new BackupKeyDerivation()))
    services.addClass(E2eeKeyStore, IdentityRepository, DomainEventStream)
    // `RegisteredKey` gets the publishing side of the domain events and `E2eeKeyStore` the
    // listening side. The two are not linked directly, so both event services have to lead to the
    // same events.
    services.addClass(RegisteredKey, IdentityRepository, CryptoService, DomainEventPublisher)

    services.addClass(CheckIdentityStatusUseCase, IdentityRepository, RegisteredKey)
    services.addClass(GenerateAndRegisterIdentityUseCase, IdentityRepository, CryptoService, RegisteredKey)
    services.addClass(RestorePrivateKeyUseCase, IdentityRepository, CryptoService, RegisteredKey)
    services.addClass(ResetIdentityUseCase, CryptoService, RegisteredKey)
    // `SaveEndToEndEncryptionSettingUseCase` is registered a few lines further down. That works
    // only as long as registering a class does not look up its dependencies yet.
    services.addClass(
      RecoverOrResetIdentityUseCase,
      RestorePrivateKeyUseCase,
      ResetIdentityUseCase,
      SaveEndToEndEncryptionSettingUseCase,
    )
    services.addClass(BackupE2eeUseCase, RegisteredKey)
    services.addClass(ChangeE2EEKeyUseCase, CryptoService, RegisteredKey)
    services.addClass(SaveEndToEndEncryptionSettingUseCase, UserSettingRepository)
    services.addClass(GetEndToEndEncryptionSettingUseCase, IdentityRepository)
    services.addClass(GetCachedEndToEndEncryptionSettingUseCase, UserSettingRepository)
  },

  start(get) {
    // Made at once, so that it hears of every key change.
    const keyStore = get(E2eeKeyStore)
    // The hook holds the same instance that was created above, so a logout clears the keys of that
    // account in the store that is in use, and leaves other accounts alone.
    get(AccountHooks).loggedOut.push((accountId) => keyStore.clearAccount(accountId))
  },
}
