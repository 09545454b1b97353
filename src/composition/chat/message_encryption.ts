import { AccountHooks } from '@/application/account/account_hooks'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { EncryptMessageUseCase } from '@/application/chat/encryption/encrypt_message_use_case'
import { GetSharedSecretUseCase } from '@/application/chat/encryption/get_shared_secret_use_case'
import { ReadMessageSecretResolver } from '@/application/chat/encryption/read_message_secret_resolver'
import { ReceiverKeyNews } from '@/application/chat/encryption/receiver_key_news'
import { SealWaitingMessageUseCase } from '@/application/chat/encryption/seal_waiting_message_use_case'
import { SyncKeyVersionsUseCase } from '@/application/chat/encryption/sync_key_versions_use_case'
import { SecureTimeService } from '@/application/device/secure_time_service'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { E2eeKeyStore } from '@/application/keys/e2ee_key_store'
import { GetUserStatesUseCase } from '@/application/presence/get_user_states_use_case'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { CryptoService } from '@/domain/keys/crypto_service'
import { EnvelopeOpener } from '@/domain/keys/envelope_opener'
import { IdentityRepository } from '@/domain/keys/identity_repository'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { EnvelopeOpenerImpl } from '@/infrastructure/keys/crypto/envelope_opener_impl'

/** Encrypts and decrypts messages with the keys of the accounts and their peers. */
export const messageEncryption: Subsystem = {
  register(services) {
    services.add(EnvelopeOpener, (get) => new EnvelopeOpenerImpl(get(Guard)))
    services.addClass(GetSharedSecretUseCase, E2eeKeyStore, CryptoService)
    services.addClass(ReadMessageSecretResolver, GetSharedSecretUseCase, DomainEventStream)
    services.addClass(EncryptMessageUseCase, GetSharedSecretUseCase, CryptoService)
    services.addClass(DecryptMessageListUseCase, ReadMessageSecretResolver, EnvelopeOpener)
    services.addClass(ReceiverKeyNews, GetUserStatesUseCase, SecureTimeService)
    services.addClass(
      SealWaitingMessageUseCase,
      PrivateMessageRepository,
      E2eeKeyStore,
      DecryptMessageListUseCase,
      EncryptMessageUseCase,
    )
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
