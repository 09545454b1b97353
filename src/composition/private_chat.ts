import { lazyViews } from '@/platform/navigation/lazy_view'
import { AppNavigator } from '@/platform/navigation/navigator'
import { PrivateMessageRouteBuilder } from '@/presentation/features/private_message/routing/private_message_route_builder'
import type { Subsystem } from './subsystem'

const pages = lazyViews(() => import('./pages/private_message_pages'))

/** The page of a conversation. */
export const privateChat: Subsystem = {
  register(services) {
    services.add(PrivateMessageRouteBuilder, (get) => ({
      openChat: (conversation) => {
        const navigator = get(AppNavigator)
        const name = `chat/${conversation.accountId}/${conversation.peerId}`
        if (navigator.returnTo(name)) return
        void navigator.push(() => pages((page) => page.buildPrivateMessagePage(conversation)), { name })
      },
    }))
  },
}
