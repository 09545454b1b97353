import { AccountHooks } from '@/application/abstractions/account_hooks'
import { DomainEventPublisher } from '@/application/abstractions/domain_event_publisher'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { E2eeKeyStore } from '@/application/services/e2ee_key_store/e2ee_key_store'
import { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import { EncryptMessageUseCase } from '@/application/use_cases/message_encryption/encrypt_message_use_case'
import { GetSharedSecretUseCase } from '@/application/use_cases/message_encryption/get_shared_secret_use_case'
import { ReadMessageSecretResolver } from '@/application/use_cases/message_encryption/read_message_secret_resolver'
import { SyncKeyVersionsUseCase } from '@/application/use_cases/message_encryption/sync_key_versions_use_case'
import { Guard } from '@/core/errors/guard'
import { CryptoService } from '@/domain/ports/crypto_service'
import { EnvelopeOpener } from '@/domain/ports/envelope_opener'
import { IdentityRepository } from '@/domain/repositories/identity_repository'
import { UserSettingRepository } from '@/domain/repositories/user_setting_repository'
import { EnvelopeOpenerImpl } from '@/infrastructure/adapters/crypto/envelope_opener_impl'
import type { Subsystem } from './subsystem'

/** Sealing and opening of messages, with the keys of the accounts and their peers. */
export const messageEncryption: Subsystem = {
  register(services) {
    services.add(EnvelopeOpener, (get) => new EnvelopeOpenerImpl(get(Guard)))
    services.addClass(GetSharedSecretUseCase, E2eeKeyStore, CryptoService)
    services.addClass(ReadMessageSecretResolver, GetSharedSecretUseCase, DomainEventStream)
    services.addClass(EncryptMessageUseCase, GetSharedSecretUseCase, CryptoService)
    services.addClass(DecryptMessageListUseCase, ReadMessageSecretResolver, EnvelopeOpener)
    services.addClass(
      SyncKeyVersionsUseCase,
      E2eeKeyStore,
      IdentityRepository,
      UserSettingRepository,
      DomainEventPublisher,
    )
  },

  start(get) {
    get(AccountHooks).loggedOut.push((accountId) => {
      get(GetSharedSecretUseCase).clearAccount(accountId)
      get(SyncKeyVersionsUseCase).clearAccount(accountId)
      get(ReadMessageSecretResolver).clearAccount(accountId)
    })
  },
}
