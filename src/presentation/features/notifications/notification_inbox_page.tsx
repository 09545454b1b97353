/*
 * Shows the inbox as one tab per kind, each with its own paged list and cubit. The page holds only
 * the index of the tab, which the tab bar and swipes change and the stack follows. Tapping an
 * entry marks it as read and opens a dialog, from which the user can go on to the entry's page.
 * The caller supplies the cubits, the conversion to a notification and the navigation.
 */
import NotificationsNoneOutlined from '@mui/icons-material/NotificationsNoneOutlined'
import { Box, Stack, Tab, Tabs } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { type InboxEntry, type InboxKind, inboxKinds } from '@/domain/notifications/notification_inbox'
import type { PushNotification } from '@/domain/notifications/push_notification'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer } from '@/presentation/shared/feedback/app_shimmer'
import { SkeletonListTile } from '@/presentation/shared/feedback/skeleton_list_tile'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { LazyIndexedStack } from '@/presentation/shared/layout/lazy_indexed_stack'
import { useSwipe } from '@/presentation/shared/layout/use_swipe'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { ProfileRefreshScope } from '@/presentation/shared/profile/refresh/profile_refresh_scope'
import { InboxEntryDialog } from './inbox_entry_dialog'
import { InboxEntryTile } from './inbox_entry_tile'
import type { NotificationInboxCubit } from './notification_inbox_cubit'

interface NotificationInboxPageProps {
  createCubit: (kind: InboxKind) => NotificationInboxCubit
  /** Returns the notification whose page an entry can open; null if it has no page. */
  toNotification: (entry: InboxEntry) => PushNotification | null
  onOpen: (notification: PushNotification) => void
}

/**
 * The `as const` keeps the values as literal text keys, so that `translate.get` is checked against
 * them.
 */
const labels = { system: 'notifications.system', announcement: 'notifications.announcements' } as const

/** Lists the messages for this account and, on a second tab, the announcements for everybody. */
export function NotificationInboxPage(props: NotificationInboxPageProps) {
  const translate = useTranslate()
  // An index into `inboxKinds`. Tabs and pages are both built from that array, so they stay in the
  // same order.
  const [shown, setShown] = useState(0)
  // A swipe past either end changes nothing: from tab 0, a step of -1 looks up `inboxKinds[-1]`,
  // which is undefined, so the tab stays 0.
  const swipe = useSwipe((step) => setShown((tab) => (inboxKinds[tab + step] ? tab + step : tab)))
  return (
    <AppScaffold
      title={translate.get('notifications.title')}
      fixed
      barBottom={
        <Tabs value={shown} onChange={(_, tab: number) => setShown(tab)} variant="fullWidth">
          {inboxKinds.map((kind) => (
            <Tab key={kind} label={translate.get(labels[kind])} sx={{ minWidth: 0, paddingInline: '4px' }} />
          ))}
        </Tabs>
      }
    >
      <ProfileRefreshScope>
        <Box {...swipe} sx={{ height: '100%' }}>
          <LazyIndexedStack
            index={shown}
            pages={inboxKinds.map((kind) => () => <InboxList {...props} kind={kind} />)}
          />
        </Box>
      </ProfileRefreshScope>
    </AppScaffold>
  )
}

/**
 * Rendered once per kind, so loading, failures and the place of the next page are kept apart for
 * the two lists.
 */
function InboxList({
  kind,
  createCubit,
  toNotification,
  onOpen,
}: NotificationInboxPageProps & { kind: InboxKind }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const cubit = useOwned(() => createCubit(kind))
  useLoadInFront(cubit.load)
  // Shows the notices of the cubit, such as the error when an entry could not be marked as read.
  useNotices(cubit)

  const show = async (entry: InboxEntry) => {
    // Not awaited, so the dialog opens without waiting for the service. A failure does not close
    // the dialog or stop the user from going on.
    void cubit.read(entry)
    const notification = toNotification(entry)
    // The dialog opens even for an entry without a page; `canOpen` tells it whether there is one.
    // `onOpen` is called only after the dialog has ended with the wish to see more.
    const wantsMore = await InboxEntryDialog.show(navigator, { entry, canOpen: notification !== null })
    if (wantsMore && notification) onOpen(notification)
  }
  return (
    <PagedList
      list={cubit}
      keyOf={({ id }) => id}
      skeleton={<InboxSkeleton />}
      empty={<AppFeedback icon={NotificationsNoneOutlined} title={translate.get('notifications.empty')} />}
    >
      {(entry) => <InboxEntryTile entry={entry} onTap={() => void show(entry)} />}
    </PagedList>
  )
}

/**
 * The array sets both the number of placeholders and the width of each last line: six values give
 * six rows.
 */
function InboxSkeleton() {
  return (
    <AppShimmer>
      <Stack spacing="32px" sx={{ padding: '12px' }}>
        {[0.9, 0.6, 0.8, 0.5, 0.9, 0.7].map((width, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the placeholders never change
          <SkeletonListTile key={index} avatarSize={40} hasSecondLine lastLineWidth={width} />
        ))}
      </Stack>
    </AppShimmer>
  )
}
