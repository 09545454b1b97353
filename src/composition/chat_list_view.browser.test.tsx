import { BehaviorSubject } from 'rxjs'
import { beforeEach, expect, it, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { memoryDevice } from '@/composition/test/memory_device'
import { success } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import { UserAccountRepository } from '@/domain/account/user_account_repository'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import { ChatRepository } from '@/domain/chat/chats/chat_repository'
import { PrivateMessageActionReceivedEvent } from '@/domain/chat/messages/receiving_events'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { describeLastMessage } from '@/presentation/features/chat/chats/describe_chat'
import type { ChatViewModel } from '@/presentation/features/chat/chats/models/chat_view_model'
import { ChatListPage } from '@/presentation/features/chat/chats/pages/chat_list_page'
import { ChatList } from '@/presentation/features/chat/chats/widgets/chat_list'
import { showView } from '@/presentation/shared/testing/show_view'
import { createChatCubit } from './chat/chat_holders'
import { composeApplication } from './service_locator'

// The spy counts the renderings of rows: each one calls `describeLastMessage` once, unless the peer is typing.
vi.mock('@/presentation/features/chat/chats/describe_chat', { spy: true })

let services: ServiceLocator

beforeEach(async () => {
  services = await composeApplication(memoryDevice().ground)
  vi.spyOn(services.get(UserAccountRepository), 'upsert').mockResolvedValue(success(undefined))
  vi.spyOn(services.get(UserProfileRepository), 'refreshProfiles').mockResolvedValue(success())
  await services.get(AuthStateManager).login(new UserAccount('me', '+989120000001'), 'access', 'refresh')
})

const idOf = (index: number) => `peer-${index}`.padEnd(36, '-')

const chatOf = (index: number, text = `message ${index}`): ChatViewModel => ({
  ...emptyChat('me', idOf(index)),
  row: index,
  lastMessage: text,
  lastMessageTime: Date.now() - index,
  preview: { type: 'text', isMine: false, text, status: 'success' },
})

function showList() {
  const chats = new BehaviorSubject<readonly ChatViewModel[]>(
    Array.from({ length: 1000 }, (_, index) => chatOf(index)),
  )
  const [onTap, onHold, onEndNear] = [vi.fn(), vi.fn(), vi.fn()]
  function List() {
    const shown = useLatest(chats, () => chats.value)
    return (
      <ChatList
        chats={shown}
        busyPeerIds={new Set()}
        undecidedPeerIds={new Set()}
        hasMore
        selected={null}
        onTap={onTap}
        onHold={onHold}
        onEndNear={onEndNear}
      />
    )
  }
  const navigator = showView(
    <ServicesContext value={services}>
      <List />
    </ServicesContext>,
  )
  return { chats, navigator, onTap, onHold, onEndNear }
}

it('rerenders only the row of the chat that has changed', async () => {
  const { chats, navigator } = showList()
  await expect.element(page.getByText('message 9')).toBeVisible()
  const rendered = vi.mocked(describeLastMessage)
  expect(rendered.mock.calls.length).toBeLessThan(100)
  rendered.mockClear()
  chats.next(chats.value.map((chat, index) => (index === 3 ? chatOf(3, 'news') : chat)))
  await expect.element(page.getByText('news')).toBeVisible()
  services.get(DomainEventPublisher).publish(new PrivateMessageActionReceivedEvent('me', idOf(5), 'typing'))
  await expect.element(page.getByText('typing')).toBeVisible()
  navigator.push(() => 'a chat')
  await expect.element(page.getByText('a chat')).toBeVisible()
  expect(rendered.mock.calls.map(([{ peerId }]) => peerId)).toEqual([idOf(3)])
})

it('moves through all chats with the arrow keys, and asks for more when the end is near', async () => {
  const { onTap, onHold, onEndNear } = showList()
  await expect.element(page.getByText('message 9')).toBeVisible()
  await userEvent.keyboard('{Tab}{ArrowDown}{ArrowDown}{Enter}{End}')
  expect(onTap.mock.calls).toEqual([[idOf(2)]])
  await expect.element(page.getByText('message 999')).toBeVisible()
  expect(onEndNear).toHaveBeenCalled()
  await userEvent.keyboard('{ArrowUp}{Enter}{ContextMenu}')
  expect([onTap.mock.lastCall, onHold.mock.calls]).toEqual([[idOf(998)], [[idOf(998)]]])
})

it('shows a single "Try again" when loading more chats has failed, even repeatedly', async () => {
  const read = vi.spyOn(services.get(ChatRepository), 'getChatsPageForUser')
  read.mockRejectedValue(new Error('busy'))
  read.mockResolvedValueOnce(Array.from({ length: 30 }, (_, index) => chatOf(index)))
  const cubit = createChatCubit(services.get, 'me')
  showView(
    <ServicesContext value={services}>
      <ChatListPage
        createCubit={() => cubit}
        leading={null}
        actions={null}
        openChat={vi.fn()}
        openSearch={vi.fn()}
      />
    </ServicesContext>,
  )
  await expect.poll(() => cubit.state.chats).toHaveLength(30)
  await cubit.loadMore()
  await cubit.loadMore()
  await expect.element(page.getByRole('heading', { name: 'A problem has occurred' })).toBeVisible()
  read.mockResolvedValue([chatOf(31)])
  await page.getByRole('button', { name: 'Try again' }).click()
  await expect.poll(() => cubit.state.chats).toHaveLength(31)
  await expect.element(page.getByRole('button', { name: 'Try again' })).not.toBeInTheDocument()
})
