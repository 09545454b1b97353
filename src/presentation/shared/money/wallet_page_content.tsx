import { Stack } from '@mui/material'
import type { ReactNode } from 'react'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'

interface WalletPageContentProps {
  onRefresh: () => Promise<unknown>
  children: ReactNode
}

/** The layout of pages about money that are not lists: a single column with pull-to-refresh. */
export function WalletPageContent({ onRefresh, children }: WalletPageContentProps) {
  return (
    <PullToRefresh onRefresh={onRefresh}>
      <Stack spacing="12px" sx={{ maxWidth: 632, minHeight: '100%', marginInline: 'auto', padding: '16px' }}>
        {children}
      </Stack>
    </PullToRefresh>
  )
}
