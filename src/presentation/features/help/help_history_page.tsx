import InboxRounded from '@mui/icons-material/InboxRounded'
import { Card, Stack, Typography } from '@mui/material'
import { useEffect } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { HelpHistoryItem } from '@/domain/help/help_submission'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PageControls } from '@/presentation/shared/layout/page_controls'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import type { HelpHistoryCubit } from './help_history_cubit'

/** Lists the user's earlier support requests or reports, with their state. */
export function HelpHistoryPage({ createCubit }: { createCubit: () => HelpHistoryCubit }) {
  const translate = useTranslate()
  const cubit = useOwned(createCubit)
  const { page, status, history } = useCubitState(cubit)
  useEffect(() => void cubit.load(), [cubit])
  const { items, hasMore } = history
  return (
    <AppScaffold title={translate.get(cubit.kind === 'reports' ? 'help.reports' : 'help.supportHistory')}>
      {status === 'failed' ? (
        <AppRetryFeedback message={translate.get('errors.unknown_error')} onRetry={() => cubit.load()} />
      ) : status === 'loaded' && items.length === 0 && page === 1 ? (
        <AppFeedback icon={InboxRounded} title={translate.get('help.empty')} />
      ) : (
        <Stack spacing="12px" sx={{ maxWidth: 600, marginInline: 'auto', padding: '16px' }}>
          {status === 'loading' && <Placeholder />}
          {items.map((item) => (
            <Submission key={`${item.createdAt.getTime()} ${item.subject ?? item.type}`} item={item} />
          ))}
          <PageControls
            page={page}
            hasNext={hasMore}
            busy={status === 'loading'}
            onPrevious={() => cubit.load(page - 1)}
            onNext={() => cubit.load(page + 1)}
          />
        </Stack>
      )}
    </AppScaffold>
  )
}

function Submission({ item: { subject, type, createdAt, status } }: { item: HelpHistoryItem }) {
  const translate = useTranslate()
  // The service may return types and states that this version does not know.
  const nameOf = (value: string) => translate.getByName(`help.value.${value}`)
  return (
    <Card sx={{ margin: 0, padding: '16px' }}>
      <WrittenText variant="titleSmall" sx={{ overflowWrap: 'anywhere' }}>
        {subject ?? nameOf(type)}
      </WrittenText>
      <Stack direction="row" sx={{ justifyContent: 'space-between', marginTop: '8px' }}>
        <Typography variant="bodySmall">{toCalendarDate(createdAt, translate.language)}</Typography>
        <Typography variant="labelMedium" color="primary">
          {nameOf(status)}
        </Typography>
      </Stack>
    </Card>
  )
}

function Placeholder() {
  return (
    <AppShimmer>
      <Stack spacing="12px">
        {[1, 2, 3].map((row) => (
          <AppShimmerPlaceholder key={row} height={76} radius={20} />
        ))}
      </Stack>
    </AppShimmer>
  )
}
