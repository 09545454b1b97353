import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import { Box, Stack } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { AppRetryFeedback } from '@/presentation/shared/feedback/app_retry_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'

interface InfoPlaceholderProps {
  /** Why the details could not be loaded; null while they load. */
  errorKey: TextKey | null
  onRetry: () => void
}

/** Shown in place of the form until the details have loaded. */
export function InfoPlaceholder({ errorKey, onRetry }: InfoPlaceholderProps) {
  const translate = useTranslate()
  if (!errorKey) return <InfoSkeleton />
  return (
    <AppRetryFeedback
      icon={CloudOffRounded}
      title={translate.get('label.profile_load_failed')}
      message={translate.get(errorKey)}
      onRetry={onRetry}
    />
  )
}

function InfoSkeleton() {
  return (
    <AppShimmer>
      <Stack spacing="16px" sx={{ maxWidth: 648, marginInline: 'auto', padding: '32px 40px' }}>
        <HeaderSkeleton />
        <Bar />
        <Bar />
        <Box sx={{ display: 'grid', gridTemplateColumns: '3fr 4fr 3fr', gap: '8px' }}>
          <Bar />
          <Bar />
          <Bar />
        </Box>
        <Bar />
        <HeaderSkeleton />
        <Bar />
        <Bar />
        <Bar />
      </Stack>
    </AppShimmer>
  )
}

function HeaderSkeleton() {
  return (
    <Stack direction="row" spacing="12px" sx={{ alignItems: 'center' }}>
      <AppShimmerPlaceholder width={44} height={44} radius={10} />
      <Stack spacing="8px">
        <AppShimmerPlaceholder width={128} height={14} radius={10} />
        <AppShimmerPlaceholder width={220} height={10} radius={10} />
      </Stack>
    </Stack>
  )
}

const Bar = () => <AppShimmerPlaceholder height={48} radius={10} />
