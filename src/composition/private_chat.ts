import { AccountHooks } from '@/application/abstractions/account_hooks'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { MessageDrafts } from '@/application/services/drafts/message_drafts'
import { DecryptMessageListUseCase } from '@/application/use_cases/message_encryption/decrypt_message_list_use_case'
import { Guard } from '@/core/errors/guard'
import { conversationOf } from '@/domain/entities/private_messages/private_message'
import { PrivateMessageSendingEvent } from '@/domain/events/private_messages/sending_events'
import { PrivateMessageRepository } from '@/domain/repositories/private_message_repository'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { AppNavigator } from '@/platform/navigation/navigator'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { PrivateMessageRouteBuilder } from '@/presentation/features/private_message/routing/private_message_route_builder'
import { StartupTasks } from './startup_tasks'
import type { Subsystem } from './subsystem'

const pages = lazyViews(() => import('./pages/private_message_pages'))

/** The page of a conversation. */
export const privateChat: Subsystem = {
  register(services) {
    services.addClass(
      MessageDrafts,
      SecureStorage,
      PrivateMessageRepository,
      DecryptMessageListUseCase,
      Guard,
    )
    services.add(PrivateMessageRouteBuilder, (get) => ({
      openChat: (conversation, { isReplacing = false } = {}) => {
        const navigator = get(AppNavigator)
        const name = `chat/${conversation.accountId}/${conversation.peerId}`
        if (navigator.returnTo(name)) return
        const build = () => pages((page) => page.buildPrivateMessagePage(get, conversation))
        void (isReplacing ? navigator.replace(build, { name }) : navigator.push(build, { name }))
      },
    }))
  },

  start(get) {
    // Otherwise the first chat after each start would open on an empty page.
    get(StartupTasks).addAfterFirstFrame('PrivateMessagePages', () => {
      globalThis.requestIdleCallback?.(() => void pages.preload().catch(() => {}))
    })
    get(DomainEventStream)
      .on(PrivateMessageSendingEvent)
      .subscribe(({ message }) => get(MessageDrafts).settle(conversationOf(message)))
    get(AccountHooks).loggedOut.push((accountId) => void get(MessageDrafts).forgetAccount(accountId))
  },
}
