/*
 * Gathers the states a screen can show when it has no content to offer: failed, empty, loading,
 * skeleton, inline alerts and the retry sheet. No real work stands behind them; retry actions
 * either raise a toast or resolve at once. Wording comes from useTranslate, so the examples follow
 * the app's texts, apart from the two button labels in RetrySheets.
 */
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import GroupOutlined from '@mui/icons-material/GroupOutlined'
import { Alert, Button, Stack } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { AppFeedback, AppLoadingFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryBottomSheet } from '@/presentation/shared/feedback/app_retry_bottom_sheet'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { SkeletonListTile } from '@/presentation/shared/feedback/skeleton_list_tile'
import { ToastHelper } from '@/presentation/shared/feedback/toast_helper'
import type { GallerySection } from '../section'

/**
 * The action only raises a toast with the loading text, which shows that the button is wired up
 * while the failed state stays in place.
 */
function Failed() {
  const translate = useTranslate()
  return (
    <AppFeedback
      icon={CloudOffRounded}
      title={translate.get('label.problem_has_occurred')}
      message={translate.get('gate.retry_exhausted')}
      actionLabel={translate.get('label.try_again')}
      action={() => ToastHelper.show(translate.get('label.loading'))}
    />
  )
}

/**
 * Passes just an icon and a title, the smallest use of AppFeedback here, without message or
 * action. The hook may be called inside the JSX because it still runs on every render.
 */
function Empty() {
  return <AppFeedback icon={GroupOutlined} title={useTranslate().get('label.offline_title')} />
}

function Loading() {
  const translate = useTranslate()
  return (
    <AppLoadingFeedback title={translate.get('label.loading')} message={translate.get('gate.connecting')} />
  )
}

/**
 * One AppShimmer wraps the block and both tiles. The tiles differ in avatar size (56 and 40), in
 * the second line and in lastLineWidth (0.7 and 1), so the variants can be compared side by side.
 */
function Skeleton() {
  return (
    <AppShimmer>
      <Stack spacing={2}>
        <AppShimmerPlaceholder height={96} radius={16} />
        <SkeletonListTile avatarSize={56} hasSecondLine lastLineWidth={0.7} />
        <SkeletonListTile avatarSize={40} lastLineWidth={1} />
      </Stack>
    </AppShimmer>
  )
}

/**
 * nowrap keeps the retry label on one line when the alert's text leaves it little room. onRetry is
 * async because it must hand back a promise; this one resolves immediately.
 */
function Alerts() {
  const translate = useTranslate()
  return (
    <Stack spacing={2}>
      <Alert
        severity="error"
        action={<RetryButton color="inherit" sx={{ whiteSpace: 'nowrap' }} onRetry={async () => {}} />}
      >
        {translate.get('label.problem_has_occurred')}
      </Alert>
      <Alert severity="warning">{translate.get('help.evidenceUnavailable')}</Alert>
      <Alert severity="info">{translate.get('label.offline_title')}</Alert>
    </Stack>
  )
}

function RetrySheets() {
  const navigator = useNavigator()
  const translate = useTranslate()
  // Both buttons share this function, so the two sheets differ in nothing but the offline flag.
  const show = (offline: boolean) =>
    AppRetryBottomSheet.show(navigator, {
      offline,
      message: translate.get('gate.retry_exhausted'),
      onRetry: () => ToastHelper.show(translate.get('label.loading')),
    })
  return (
    <>
      <Button onClick={() => show(true)}>offline</Button>
      <Button onClick={() => show(false)}>other</Button>
    </>
  )
}

export const section: GallerySection = {
  title: 'Feedback, skeletons, retry',
  examples: {
    skeleton: Skeleton,
    alerts: Alerts,
    'retry sheet': RetrySheets,
    failed: Failed,
    empty: Empty,
    loading: Loading,
  },
}
