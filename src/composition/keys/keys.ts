/*
 * Wires up the identity keys for the service container: a repository over local and remote
 * sources, the crypto service, the key store, `RegisteredKey` and the use cases that work through
 * them. `register` has to run before `start`, which looks up the key store and the account hooks.
 * Secure storage, HTTP client, guard, event services, account hooks and account safeguards must
 * come from outside, as this subsystem only refers to them.
 */
import { AccountHooks } from '@/application/account/account_hooks'
import { AccountSafeguards } from '@/application/account/account_safeguards'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { BackupE2eeUseCase } from '@/application/keys/backup_e2ee_use_case'
import { ChangeE2EEKeyUseCase } from '@/application/keys/change_e2ee_key_use_case'
import { CheckIdentityStatusUseCase } from '@/application/keys/check_identity_status_use_case'
import { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { GenerateAndRegisterIdentityUseCase } from '@/application/keys/generate_and_register_identity_use_case'
import { RecoverOrResetIdentityUseCase } from '@/application/keys/recover_or_reset_identity_use_case'
import { RegisteredKey } from '@/application/keys/registered_key'
import { ResetIdentityUseCase } from '@/application/keys/reset_identity_use_case'
import { RestorePrivateKeyUseCase } from '@/application/keys/restore_private_key_use_case'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { AppHttpClient } from '@/core/network/app_http_client'
import { CryptoService } from '@/domain/keys/crypto_service'
import { IdentityRepository } from '@/domain/keys/identity_repository'
import { BackupKeyDerivation } from '@/infrastructure/keys/crypto/backup_key_derivation'
import { CryptoServiceImpl } from '@/infrastructure/keys/crypto/crypto_service_impl'
import { IdentityLocalDataSource } from '@/infrastructure/keys/identity_local_data_source'
import { IdentityRemoteDataSource } from '@/infrastructure/keys/identity_remote_data_source'
import { IdentityRepositoryImpl } from '@/infrastructure/keys/identity_repository_impl'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'

/** Identity keys and their backup. */
export const keys: Subsystem = {
  register(services) {
    services.addClass(IdentityLocalDataSource, SecureStorage)
    services.addClass(IdentityRemoteDataSource, AppHttpClient)
    // Callers ask for the abstract `IdentityRepository`; this factory is the place that picks the
    // implementation and joins its two sources.
    services.add(
      IdentityRepository,
      (get) =>
        new IdentityRepositoryImpl(get(IdentityLocalDataSource), get(IdentityRemoteDataSource), get(Guard)),
    )
    services.add(CryptoService, () => new CryptoServiceImpl(new BackupKeyDerivation()))
    services.addClass(E2eeKeyStore, IdentityRepository, DomainEventStream)
    // Changes to the registered key are published here and heard by `E2eeKeyStore`, so the
    // publisher and the stream must share one source of events. With two separate ones the store
    // would go on using an outdated key.
    services.addClass(RegisteredKey, IdentityRepository, CryptoService, DomainEventPublisher)

    services.addClass(CheckIdentityStatusUseCase, IdentityRepository, RegisteredKey)
    services.addClass(GenerateAndRegisterIdentityUseCase, IdentityRepository, CryptoService, RegisteredKey)
    services.addClass(RestorePrivateKeyUseCase, IdentityRepository, CryptoService, RegisteredKey)
    services.addClass(ResetIdentityUseCase, RegisteredKey)
    // Depends on both ways out of a missing key, restoring the backup or making a new key, and on
    // the safeguards of the account, where a known backup is noted.
    services.addClass(
      RecoverOrResetIdentityUseCase,
      RestorePrivateKeyUseCase,
      ResetIdentityUseCase,
      AccountSafeguards,
    )
    services.addClass(BackupE2eeUseCase, RegisteredKey)
    services.addClass(ChangeE2EEKeyUseCase, RegisteredKey)
  },

  start(get) {
    // Created at once, so that it receives the events of all key changes.
    const keyStore = get(E2eeKeyStore)
    // Logging out clears only the account it is called for, in the instance created above; the
    // keys of other accounts on the device are left as they are.
    get(AccountHooks).loggedOut.push((accountId) => keyStore.clearAccount(accountId))
  },
}
