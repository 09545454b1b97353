import { Stack } from '@mui/material'
import type { ReactNode } from 'react'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'

interface WalletPageContentProps {
  onRefresh: () => Promise<unknown>
  children: ReactNode
}

/** One column that the user can bring up to date: how every page about money lays out what is no list. */
export function WalletPageContent({ onRefresh, children }: WalletPageContentProps) {
  return (
    <PullToRefresh onRefresh={onRefresh}>
      <Stack spacing="12px" sx={{ maxWidth: 632, minHeight: '100%', marginInline: 'auto', padding: '16px' }}>
        {children}
      </Stack>
    </PullToRefresh>
  )
}
