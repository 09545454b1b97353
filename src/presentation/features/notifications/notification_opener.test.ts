/*
 * Checks which openings reach their page when taps, account changes and workspace selections
 * overlap. `start` builds an opener on fake services whose waiting steps end only when the test
 * calls `ready` or `shown`. Between those two calls an opening stands in the middle of `showPage`,
 * where the tests can interfere. The `seen` list records beginnings, opened pages and reported
 * errors in order, so an opening that was given up shows as a beginning without an end.
 */
import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import type { AuthState } from '@/application/account/auth_state_manager'
import { PushNotification } from '@/domain/notifications/push_notification'
import type {
  WorkspaceSelectionChange,
  WorkspaceSelectionOrigin,
} from '@/domain/workspace/workspace_selection_repository'
import { NotificationOpenerImpl } from './notification_opener'

const target = '0000000a-0000-4000-8000-000000000001'

function notificationFor(recipientUserId: string, id: string, navigationType = 'SystemMessages') {
  const notification = PushNotification.parse(
    {
      schemaVersion: '2',
      notificationId: id,
      eventId: id,
      eventType: 'SystemMessageReceived',
      category: 'BusinessEvent',
      expiresAt: '1',
      targetId: target,
      recipientUserId,
      navigationType,
    },
    0,
  )
  // Stops at the cause if `parse` rejects the sample, so that no test goes on without a
  // notification.
  if (!notification) throw new Error('The notification is damaged.')
  return notification
}

/**
 * A timer fires after the pending promise callbacks have run, so each opening has then gone as far
 * as it can without another answer.
 */
const settled = () => new Promise((done) => setTimeout(done))

/** Accounts a, b and c are signed in, a is on screen. Each opening waits until the test lets it go on. */
function start() {
  const signedIn = new Set(['a', 'b', 'c'])
  const authStateStream = new Subject<AuthState>()
  const workspaceSelections = new Subject<WorkspaceSelectionChange>()
  const readiness = new Subject<boolean>()
  const pages = new Subject<void>()
  const seen: string[] = []
  const accounts = {
    currentUserId: 'a',
    authStateStream,
    // The returned function looks at the set again on each call. Removing an account from
    // `signedIn` thus makes a session that was captured earlier invalid, while a new capture gives
    // null.
    captureSession: (userId: string) => (signedIn.has(userId) ? () => signedIn.has(userId) : null),
    // Changes the account only after a pause, and then announces it. The opener reads
    // `currentUserId` on that event, so the id must be set first. During the opener's own switch
    // the event ends nothing, as the step is still "account".
    switchAccount: async (userId: string) => {
      await Promise.resolve()
      accounts.currentUserId = userId
      authStateStream.next({ currentUser: null, accounts: [] })
    },
  }
  // A subject does not repeat earlier values: an answer sent before this subscription is lost. All
  // promises that wait at that moment get the same answer.
  const next = <T>(answers: Subject<T>) =>
    new Promise<T>((resolve, reject) => answers.subscribe({ next: resolve, error: reject }))
  const opener = new NotificationOpenerImpl({
    accounts,
    workspaceSelections,
    goHome: async () => true,
    waitUntilReady: () => next(readiness),
    showPage: async ({ id }, accountId, still) => {
      seen.push(`${id} begins`)
      await still(next(pages))
      seen.push(`${id} opens for ${accountId}`)
    },
    onError: (error) => seen.push(String(error)),
  })
  const choose = (origin: WorkspaceSelectionOrigin, accountId = 'b') =>
    workspaceSelections.next({ accountId, origin, phase: 'requested' })
  // Lets the opener reach its wait before the answer is sent, and then lets it act on the answer.
  const go = async <T>(answers: Subject<T>, value: T) => {
    await settled()
    answers.next(value)
    await settled()
  }
  return {
    opener,
    accounts,
    signedIn,
    seen,
    choose,
    ready: () => go(readiness, true),
    shown: () => go(pages, undefined),
    pages,
  }
}

it('opens the page once for its account, even if the notification is tapped twice', async () => {
  const { opener, accounts, seen, ready, shown } = start()
  const opening = opener.open(notificationFor('b', 'n'))
  void opener.open(notificationFor('b', 'n'))
  await ready()
  expect(accounts.currentUserId).toBe('b')
  await shown()
  await opening
  expect(seen).toEqual(['n begins', 'n opens for b'])

  // The first opening has ended, so its key no longer blocks the same notification. A third entry,
  // "n begins", shows that it starts anew.
  void opener.open(notificationFor('b', 'n'))
  await ready()
  expect(seen).toHaveLength(3)
})

it('opens only the notification that was tapped last, even during a change of accounts', async () => {
  const { opener, accounts, seen, ready, shown } = start()
  void opener.open(notificationFor('b', 'first'))
  // Both taps come before any promise callback runs. The first opening finds itself replaced after
  // its first `await`, before it could switch to b.
  void opener.open(notificationFor('a', 'second'))
  await ready()
  await shown()
  expect([accounts.currentUserId, ...seen]).toEqual(['a', 'second begins', 'second opens for a'])
})

type Started = ReturnType<typeof start>

it.each<[what: string, opens: boolean, change: (during: Started) => unknown]>([
  ['the user goes to another account', false, ({ accounts }) => accounts.switchAccount('c')],
  ['the account signs out', false, ({ signedIn }) => signedIn.delete('b')],
  ['the user selects a workspace', false, ({ choose }) => choose('user')],
  ['a workspace is selected automatically', true, ({ choose }) => choose('automatic')],
  ['the notification selects a workspace', true, ({ choose }) => choose('notification')],
  ['a workspace of another account is selected', true, ({ choose }) => choose('user', 'a')],
])('if %s meanwhile, the page opens: $1', async (_, opens, change) => {
  const started = start()
  // The navigation type matters for the selection cases: a selection by the user ends only an
  // opening that is bound to a workspace, and only if it concerns the same account.
  void started.opener.open(notificationFor('b', 'n', 'SportsHome'))
  await started.ready()
  // The opening has passed `n begins` by now, so its step is "page" and a change of account can
  // end it.
  await change(started)
  await started.shown()
  expect(started.seen).toEqual(['n begins', ...(opens ? ['n opens for b'] : [])])
})

it('reports why a page cannot open, but only for the notification that was tapped last', async () => {
  const { opener, seen, ready, pages } = start()
  // Stays silent: there is no session for this account, and the next tap replaces the opening at
  // once.
  void opener.open(notificationFor('nobody', 'none'))
  void opener.open(notificationFor('b', 'first'))
  await ready()
  void opener.open(notificationFor('b', 'second'))
  await ready()
  // Rejects the waits of both openings. Only the second is still current, so the error is listed
  // once.
  pages.error(new Error('No network'))
  await settled()
  expect(seen).toEqual(['first begins', 'second begins', 'Error: No network'])
})
