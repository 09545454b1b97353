import { beforeEach, expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { VisibleConversation } from '@/application/notifications/visible_conversation'
import { GetUserStatesUseCase } from '@/application/presence/get_user_states_use_case'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { EventGateController, type GateStateType } from '@/application/socket/event_gate'
import { composeApplication } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { AccountContext } from '@/core/context/account_context'
import { success } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import { UserAccountRepository } from '@/domain/account/user_account_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { NotificationConversationScope } from '@/presentation/shared/notifications/notification_conversation_scope'
import { PresenceView } from '@/presentation/shared/presence/presence_view'
import { useFreshUserState } from '@/presentation/shared/presence/use_fresh_user_state'
import { showView } from '@/presentation/shared/testing/show_view'

const unseen = {
  isOnline: false,
  lastSeen: null,
  iBlockedPeer: false,
  isDeleted: false,
  keyVersion: null,
  blockVerified: true,
  presenceKnown: true,
}

let device: ReturnType<typeof memoryDevice>
let services: ServiceLocator

beforeEach(async () => {
  device = memoryDevice()
  services = await composeApplication(device.ground)
  // The database would refuse this account, because its id is too short.
  vi.spyOn(services.get(UserAccountRepository), 'upsert').mockResolvedValue(success(undefined))
  await services.get(AuthStateManager).login(new UserAccount('me', '+989120000001'), 'access', 'refresh')
})

it('shows whether a user is online, and gets live updates as long as the view is visible', async () => {
  const presence = services.get(PresenceCacheFactory)
  const watched: string[] = []
  vi.spyOn(presence, 'watch').mockImplementation((accountId, userId) => {
    watched.push(`${accountId} ${userId}`)
    return () => void watched.pop()
  })
  const navigator = showView(
    <ServicesContext value={services}>
      <PresenceView userId="Sara" />
      <PresenceView userId="me" />
    </ServicesContext>,
  )
  await expect.poll(() => watched).toEqual(['me sara'])
  const cache = presence.forAccount('me')
  cache.recordPresence('sara', true, null)
  await expect.element(page.getByText('Online')).toBeVisible()
  cache.recordPresence('sara', false, Date.now() - 330_000)
  await expect.element(page.getByText('last seen 5 minutes ago')).toBeVisible()

  void navigator.push(() => 'another page')
  await expect.poll(() => watched).toEqual([])
  navigator.pop()
  await expect.poll(() => watched).toEqual(['me sara'])
})

function Peer({ userId }: { userId: string }) {
  return useFreshUserState(userId)?.hasBlockedMe ? 'blocked' : 'welcome'
}

it('loads the state of a user at once, and again whenever the connection is back', async () => {
  const states = vi.spyOn(services.get(GetUserStatesUseCase), 'call')
  const tell = (hasBlockedMe: boolean) =>
    states.mockResolvedValueOnce(success([{ ...unseen, userId: 'sara', hasBlockedMe }]))
  vi.spyOn(services.get(PresenceCacheFactory).forAccount('me'), 'refreshDelay').mockReturnValue(0)
  tell(true)
  showView(
    <ServicesContext value={services}>
      <Peer userId="Sara" />
    </ServicesContext>,
  )
  await expect.element(page.getByText('blocked')).toBeVisible()
  const gate = (state: GateStateType) =>
    AccountContext.run('me', () => services.get(EventGateController).updateState(state))
  gate('connecting')
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(states.mock.calls).toEqual([['me', ['sara']]])
  tell(false)
  gate('open')
  await expect.element(page.getByText('welcome')).toBeVisible()
})

it('a conversation is in front until a page covers it or the application is hidden', async () => {
  const conversations = services.get(VisibleConversation)
  const inFront = () => conversations.current?.conversationKey
  const chatWith = (peer: string) => (
    <ServicesContext value={services}>
      <NotificationConversationScope accountUserId="me" peerUserId={peer}>
        {peer}
      </NotificationConversationScope>
    </ServicesContext>
  )
  const navigator = showView(chatWith('Sara'))
  await expect.poll(inFront).toBe('Sara_me')
  device.lifecycle.setVisible(false)
  await expect.poll(inFront).toBeUndefined()
  device.lifecycle.setVisible(true)
  await expect.poll(inFront).toBe('Sara_me')
  void navigator.push(() => chatWith('zoe'))
  await expect.poll(inFront).toBe('me_zoe')
  navigator.pop()
  await expect.poll(inFront).toBe('Sara_me')
})
