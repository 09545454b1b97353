import { merge } from 'rxjs'
import { AccountHooks } from '@/application/account/account_hooks'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { NotificationQuestion } from '@/application/notifications/notification_question'
import { PushRegistrar } from '@/application/notifications/push_registrar'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { AppHttpClient } from '@/core/network/app_http_client'
import { PrivateMessageSendingEvent } from '@/domain/chat/messages/sending_events'
import { NetworkAvailability } from '@/domain/device/network_availability'
import { PushPlatform } from '@/domain/notifications/push_platform'
import { UserPreferencesRepository } from '@/domain/settings/user_preferences_repository'
import { RelationshipRequestedEvent } from '@/domain/sports_profile/relationship_requested_event'
import { PushDeviceRemoteDataSource } from '@/infrastructure/notifications/push_device_remote_data_source'
import { PushRegistrationStore } from '@/infrastructure/notifications/push_registration_store'
import { NotificationPermission } from '@/platform/notifications/notification_permission'
import { Preferences } from '@/platform/preferences/preferences'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'

/** Registers the accounts of this device for push messages, as long as notifications are switched on and permitted. */
export const push: Subsystem = {
  register(services) {
    services.add(
      PushRegistrar,
      (get) =>
        new PushRegistrar({
          accounts: get(AuthStateManager),
          preferences: get(UserPreferencesRepository),
          permission: get(NotificationPermission),
          network: get(NetworkAvailability),
          platform: get(PushPlatform),
          registry: new PushRegistrationStore(get(SecureStorage)),
          devices: guarded('PushDevices', new PushDeviceRemoteDataSource(get(AppHttpClient)), get(Guard)),
          guard: get(Guard),
        }),
    )
    services.addClass(NotificationQuestion, NotificationPermission, UserPreferencesRepository, Preferences)
  },

  start(get) {
    const wake = () => get(PushRegistrar).wake()
    get(StartupTasks).addOnResume('push', wake)
    get(AccountHooks).loggingOut.push((accountId) => get(PushRegistrar).signOut(accountId))
    get(AccountHooks).accountsChanged.push(wake)
    get(StartupTasks).addAfterFirstFrame('push', () => {
      merge(
        get(UserPreferencesRepository).notificationsEnabledStream,
        get(NotificationPermission).changes$,
        get(NetworkAvailability).onConnectivityChanged,
      ).subscribe(wake)
      return wake()
    })

    const events = get(DomainEventStream)
    merge(events.on(PrivateMessageSendingEvent), events.on(RelationshipRequestedEvent)).subscribe(() => {
      void get(Guard).runBoundary(() => get(NotificationQuestion).ask(), 'NotificationQuestion')
    })
  },
}
