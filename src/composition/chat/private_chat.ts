/*
 * Makes the page of a conversation available: `register` puts the services behind it into the
 * container, and `openChat` navigates to it. The page's code is imported lazily, so `start`
 * schedules that import for an idle moment after the first frame. `start` also hooks into accounts
 * that are left by choice, to forget their unsent words.
 */
import { Subject } from 'rxjs'
import { AccountHooks } from '@/application/account/account_hooks'
import { DecryptMessageListUseCase } from '@/application/chat/encryption/decrypt_message_list_use_case'
import { RefusedTexts } from '@/application/chat/messages/refused_texts'
import { UnsentWords } from '@/application/chat/messages/unsent_words'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { UserSettingRepository } from '@/domain/settings/user_setting_repository'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { AppNavigator } from '@/platform/navigation/navigator'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import {
  chatRouteName,
  PrivateMessageRouteBuilder,
} from '@/presentation/features/chat/routing/private_message_route_builder'

const pages = lazyViews(() => import('./private_message_pages'))

/** The page of a conversation. */
export const privateChat: Subsystem = {
  register(services) {
    services.addClass(RefusedTexts, UserSettingRepository, DecryptMessageListUseCase)
    services.add(
      UnsentWords,
      (get) =>
        new UnsentWords({
          storage: get(SecureStorage),
          settings: get(UserSettingRepository),
          refused: get(RefusedTexts),
          guard: get(Guard),
        }),
    )
    services.add(PrivateMessageRouteBuilder, (get) => {
      // Shared between `openChat`, which emits, and whoever subscribes through the builder. A
      // plain Subject stores nothing, so a conversation that is emitted while nobody listens is
      // lost.
      const newestWanted = new Subject<Conversation>()
      return {
        newestWanted,
        openChat: (conversation, { isReplacing = false, isAtNewest = false } = {}) => {
          const navigator = get(AppNavigator)
          const name = chatRouteName(conversation)
          if (navigator.returnTo(name)) {
            // Going back to an existing route does not run `build`, so `isAtNewest` cannot reach
            // the page as an argument and has to travel through the subject.
            if (isAtNewest) newestWanted.next(conversation)
            return
          }
          const build = () => pages((page) => page.buildPrivateMessagePage(get, conversation, isAtNewest))
          void (isReplacing ? navigator.replace(build, { name }) : navigator.push(build, { name }))
        },
      }
    })
  },

  start(get) {
    // Loads the page's code in advance, so that the first chat after a start does not open on an empty page.
    get(StartupTasks).addAfterFirstFrame('PrivateMessagePages', pages.preloadWhenIdle)
    get(AccountHooks).leftByChoice.push((accountId) => void get(UnsentWords).forgetAccount(accountId))
  },
}
