/*
 * Mounts the shared profile widgets in a browser over a composed application with a device in
 * memory, and checks what they show and whose profiles they ask for. Before each test the
 * application is composed anew and 'me' is signed in. refreshProfiles is replaced by a recorder
 * that fills `refreshed` and loads nothing, so the tests put profiles in place themselves with
 * upsert. The tests of lists and tabs read `refreshed` to tell when a refresh was asked for, and
 * for whom.
 */
import { useState } from 'react'
import { beforeEach, expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { composeApplication } from '@/composition/service_locator'
import { memoryDevice } from '@/composition/test/memory_device'
import { AccountContext } from '@/core/context/account_context'
import { success } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import { UserAccountRepository } from '@/domain/account/user_account_repository'
import { SearchRepository } from '@/domain/explore/search_repository'
import { FileRepository } from '@/domain/media/file_repository'
import { PushNotification } from '@/domain/notifications/push_notification'
import type { UserProfile } from '@/domain/profile/user_profile'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import type { ServiceLocator } from '@/platform/service_locator/service_locator'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { NotificationBanner } from '@/presentation/features/notifications/notification_banner'
import { LazyIndexedStack } from '@/presentation/shared/layout/lazy_indexed_stack'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { ProfileIdentity } from '@/presentation/shared/profile/identity/profile_identity'
import {
  ProfileRefreshScope,
  useWorkspaceName,
  VisibleProfileView,
} from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { showView } from '@/presentation/shared/testing/show_view'

let device: ReturnType<typeof memoryDevice>
let services: ServiceLocator
let profiles: UserProfileRepository
/** The ids of the users in each refresh. */
let refreshed: string[][]

// The order matters: upsert is replaced before login, so that an account write during the login
// succeeds without reaching the repository, and the spies go on the services that were composed
// just before.
beforeEach(async () => {
  device = memoryDevice()
  services = await composeApplication(device.ground)
  vi.spyOn(services.get(UserAccountRepository), 'upsert').mockResolvedValue(success(undefined))
  await services.get(AuthStateManager).login(new UserAccount('me', '+989120000001'), 'access', 'refresh')
  profiles = services.get(UserProfileRepository)
  refreshed = []
  vi.spyOn(profiles, 'refreshProfiles').mockImplementation(async (userIds) => {
    // One entry for each call, and a copy, so that a caller that later changes its array cannot
    // alter what was recorded.
    refreshed.push([...userIds])
    return success()
  })
})

/**
 * Makes an id of 36 characters, the length of a UUID, out of a readable name: 'sara jane' becomes
 * 'sara-jane' and 27 dashes. Only the first space is replaced, and a longer name is not cut.
 */
const idOf = (name: string) => name.replace(' ', '-').padEnd(36, '-')

const profileOf = (name: string, fileIds: string[] = []): UserProfile => ({
  userId: idOf(name),
  isDeleted: false,
  name,
  userName: null,
  bio: null,
  images: fileIds.map((fileId) => ({
    fileId,
    filePath: '',
    totalSize: 1,
    mimeType: 'image/jpeg',
    blurHash: '',
  })),
  updatedAt: 1,
  securityFullName: null,
  chatFetchedAt: 1,
})

/** A square of one colour. */
async function webp(size: number, color: string): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(size, size)
  const context = canvas.getContext('2d')
  if (context) context.fillStyle = color
  context?.fillRect(0, 0, size, size)
  const blob = await canvas.convertToBlob({ type: 'image/webp' })
  return new Uint8Array(await blob.arrayBuffer())
}

// Of the photos 'b', 'C' and 'a' the avatar must pick 'C'. It is neither first nor last in the
// list, and by character code 'b' would beat it, so only an order that ignores case puts it on
// top.
it('an avatar shows the newest photo, follows the profile, and never shows somebody else', async () => {
  const files = services.get(FileRepository)
  // The address holds the file id, so the recorded download tells which photo was picked. The
  // refresh time lies 1e6 ms, nearly 17 minutes, ahead and does not pass during the test.
  vi.spyOn(files, 'getPublicImages').mockImplementation(async (fileIds) => {
    const variant = { width: 128, height: 128, format: 'webp' }
    const image = (fileId: string) => ({
      fileId,
      refreshAfterUtc: new Date(Date.now() + 1e6),
      variants: [{ ...variant, url: `https://files.test/${fileId}.webp` }],
    })
    return success(new Map(fileIds.map((fileId) => [fileId, image(fileId)])))
  })
  const download = vi.spyOn(files, 'download').mockImplementation(async function* () {
    yield await webp(128, 'red')
  })
  await profiles.upsert(profileOf('sara jane', ['b', 'C', 'a']))
  await profiles.upsert(profileOf('zoe'))
  const names = ['sara jane', 'zoe']
  showView(
    <ServicesContext value={services}>
      {names.map((name) => (
        <div key={name} data-testid={name}>
          <AvatarView userId={idOf(name)} size={48} />
          <AvatarView userId={idOf(name)} size={40} />
        </div>
      ))}
    </ServicesContext>,
  )
  await expect.element(page.getByTestId('sara jane')).toHaveTextContent('S\u200cJS\u200cJ')
  // naturalWidth is 0 until the browser has an image to show, so an img element that is still
  // loading or broken is not counted.
  const photos = () => [...document.querySelectorAll('img')].filter(({ naturalWidth }) => naturalWidth > 0)
  await expect.poll(() => photos().length).toBe(2)
  // Two avatars, of sizes 48 and 40, but a single download: both are served by the same file.
  expect(download.mock.calls).toEqual([['https://files.test/C.webp']])

  await profiles.upsert(profileOf('zoe', ['z']))
  await expect.poll(() => photos().length).toBe(4)
  // The count falls from 4 to 2, because both avatars of the deleted user lose their photo while
  // the two of zoe keep theirs.
  await profiles.upsert({ ...profileOf('sara jane'), isDeleted: true, images: [] })
  await expect.poll(() => photos().length).toBe(2)
})

it('a notification for another account loads the profile of its sender on behalf of that account', async () => {
  const askers: string[] = []
  // Takes the place of the recorder from beforeEach and notes the account under which the call
  // runs. The login is 'me', so the expected id has to come from the notification.
  vi.mocked(profiles.refreshProfiles).mockImplementation(async () => {
    askers.push(AccountContext.currentId)
    return success()
  })
  const conversation = { accountId: idOf('my other account'), peerId: idOf('zoe') }
  const notification = PushNotification.fromChat(conversation, '018f3f2a-0000-7000-8000-000000000000', 0)
  if (!notification) throw new Error('It was refused.')
  showView(
    <ServicesContext value={services}>
      <NotificationBanner accountId={conversation.accountId} notification={notification} />
    </ServicesContext>,
  )
  await expect.poll(() => askers).toEqual([conversation.accountId])
})

it('a name appears once it is loaded, followed by the name in the workspace if that differs', async () => {
  showView(
    <ServicesContext value={services}>
      {['zoe', 'Zoe Karimi'].map((inWorkspace) => (
        <ProfileIdentity
          key={inWorkspace}
          userId={idOf('zoe')}
          avatarSize={40}
          showWorkspace
          workspaceName={inWorkspace}
        >
          {(_, names) => <div data-testid={inWorkspace}>{names}</div>}
        </ProfileIdentity>
      ))}
    </ServicesContext>,
  )
  // A plain string would match any part of the text. The anchored patterns prove that nothing is
  // shown yet, and later that nothing else stands beside the name.
  await expect.element(page.getByTestId('zoe')).toHaveTextContent(/^$/)
  await profiles.upsert(profileOf('zoe'))
  await expect.element(page.getByTestId('Zoe Karimi')).toHaveTextContent(/^zoe\(Zoe Karimi\)$/)
  await expect.element(page.getByTestId('zoe')).toHaveTextContent(/^zoe$/)
})

/**
 * The height of 300 decides how many rows fit into view, and the expected ids below depend on it.
 * A name that is null after loading is shown as 'none'.
 */
function Name({ userId }: { userId: string }) {
  const name = useWorkspaceName(userId)
  return (
    <div style={{ height: 300 }}>
      {userId}: {name?.isLoading ? '…' : (name?.name ?? 'none')}
    </div>
  )
}

it('a list refreshes the visible users when scrolling has stopped, but not while it is hidden', async () => {
  const names = vi
    .spyOn(services.get(SearchRepository), 'getWorkspaceNames')
    .mockImplementation(async (_, userIds) =>
      success(new Map(userIds.map((userId) => [userId, userId === 'u0' ? null : `Coach ${userId}`]))),
    )
  const userIds = Array.from({ length: 40 }, (_, index) => `u${index}`)
  const navigator = showView(
    <ServicesContext value={services}>
      <div data-testid="list" style={{ height: 800, overflow: 'auto' }}>
        <ProfileRefreshScope showWorkspaceNames categoryId="c1">
          {userIds.map((userId) => (
            <VisibleProfileView key={userId} userId={userId}>
              <Name userId={userId} />
            </VisibleProfileView>
          ))}
        </ProfileRefreshScope>
      </div>
    </ServicesContext>,
  )
  // In a list 800 high, u0 to u2 cover 0 to 900, and u3 begins below the edge.
  await expect.poll(() => refreshed).toEqual([['u0', 'u1', 'u2']])
  await expect.element(page.getByText('u1: Coach u1')).toBeVisible()
  await expect.element(page.getByText('u0: none')).toBeVisible()
  const list = page.getByTestId('list').element()
  // Eleven steps, 30 ms apart, keep the scrolling going. At the end 3000 to 3800 is in view, and
  // 3000 / 300 = 10 makes u10 the first row. The rows passed on the way must leave no entry in
  // `refreshed`.
  for (let top = 0; top <= 3000; top += 300) {
    list.scrollTop = top
    await new Promise((resolve) => setTimeout(resolve, 30))
  }
  await expect.poll(() => refreshed.slice(1)).toEqual([['u10', 'u11', 'u12']])
  await expect.element(page.getByText('u12: Coach u12')).toBeVisible()

  // Under another page the list loses its loaded names, hence the ellipsis. Coming back asks
  // again, which is the third refresh. The text is read from the element kept above, which need
  // not be visible.
  void navigator.push(() => 'another page')
  await expect.poll(() => list.textContent).toContain('u12: …')
  navigator.pop()
  await expect.poll(() => refreshed.length).toBe(3)
  await expect.element(page.getByText('u12: Coach u12')).toBeVisible()
  // A sheet, unlike a page, does not count as hiding the list: the fourth refresh comes while the
  // sheet is still open. Only the hidden device holds it back, so after 400 ms both counts are
  // still 3.
  void navigator.push(() => 'a sheet', { kind: 'sheet' })
  device.lifecycle.setVisible(false)
  await new Promise((resolve) => setTimeout(resolve, 400))
  expect([refreshed.length, names.mock.calls.length]).toEqual([3, 3])
  device.lifecycle.setVisible(true)
  await expect.poll(() => refreshed.length).toBe(4)
})

function Tabs() {
  const [shown, setShown] = useState(0)
  return (
    <ProfileRefreshScope>
      <button type="button" onClick={() => setShown(1 - shown)}>
        other tab
      </button>
      <div style={{ height: 300 }}>
        <LazyIndexedStack
          index={shown}
          pages={['u0', 'u1'].map((userId) => () => (
            <VisibleProfileView userId={userId}>
              <p>{userId}</p>
            </VisibleProfileView>
          ))}
        />
      </div>
    </ProfileRefreshScope>
  )
}

// Going back to the first tab refreshes u0 a second time. What counts is being shown, not having
// been built or refreshed before.
it('only the users on the tab that is shown are refreshed', async () => {
  showView(
    <ServicesContext value={services}>
      <Tabs />
    </ServicesContext>,
  )
  await expect.poll(() => refreshed).toEqual([['u0']])
  const button = page.getByRole('button', { name: 'other tab' })
  await button.click()
  await expect.poll(() => refreshed.slice(1)).toEqual([['u1']])
  await button.click()
  await expect.poll(() => refreshed.slice(2)).toEqual([['u0']])
})
