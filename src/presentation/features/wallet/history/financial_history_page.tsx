import HistoryRounded from '@mui/icons-material/HistoryRounded'
import { Stack, Typography } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { MaskedNumber } from '../shared/masked_number'
import type { HistoryEntry } from './history_entry'

interface FinancialHistoryPageProps {
  title: TextKey
  createEntries: () => PagedCubit<HistoryEntry, null, number>
}

/** Bank accounts or national IDs that the account has had. */
export function FinancialHistoryPage({ title, createEntries }: FinancialHistoryPageProps) {
  const translate = useTranslate()
  const entries = useOwned(createEntries)
  useLoadInFront(entries.load)
  return (
    <AppScaffold title={translate.get(title)} fixed>
      <PagedList
        list={entries}
        keyOf={({ id }) => id}
        gap={12}
        skeleton={
          <AppShimmer>
            <AppShimmerPlaceholder height={180} radius={20} />
          </AppShimmer>
        }
        empty={<AppFeedback icon={HistoryRounded} title={translate.get('financial.no_requests')} />}
      >
        {({ title, maskedNumber, date }) => (
          <AppFormCard>
            <Stack spacing="4px">
              <Typography variant="titleMedium" component="h2">
                {typeof title === 'string' ? translate.get(title) : title.label}
              </Typography>
              {maskedNumber && <MaskedNumber>{maskedNumber}</MaskedNumber>}
              {date && (
                <Typography variant="bodySmall">{toCalendarDate(date, translate.language)}</Typography>
              )}
            </Stack>
          </AppFormCard>
        )}
      </PagedList>
    </AppScaffold>
  )
}
