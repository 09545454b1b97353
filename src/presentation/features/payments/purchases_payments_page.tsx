import { Box, Tab, Tabs } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { LazyIndexedStack } from '@/presentation/shared/layout/lazy_indexed_stack'
import { useSwipe } from '@/presentation/shared/layout/use_swipe'
import { type PurchaseTab, purchaseTabs } from './routing/payments_route_builder'

interface PurchasesPaymentsPageProps {
  role: WorkspaceRoleType
  initialTab?: PurchaseTab
  build: Record<PurchaseTab, () => ReactNode>
}

/**
 * The account's orders for programs, its orders for memberships and its transactions, each on a tab. A tab keeps its
 * state while another one is shown.
 */
export function PurchasesPaymentsPage({ role, initialTab = 'workouts', build }: PurchasesPaymentsPageProps) {
  const translate = useTranslate()
  const [shown, setShown] = useState(purchaseTabs.indexOf(initialTab))
  const swipe = useSwipe((step) => setShown((tab) => (purchaseTabs[tab + step] ? tab + step : tab)))
  const labels: Record<PurchaseTab, TextKey> = {
    workouts: role === 'mentor' ? 'purchases.assigned_programs' : 'purchases.workout_programs',
    subscriptions: 'purchases.sports_subscriptions',
    transactions: 'financial.transactions',
  }
  return (
    <AppScaffold
      title={translate.get('earnings.payment_history')}
      fixed
      barBottom={
        <Tabs value={shown} onChange={(_, tab: number) => setShown(tab)} variant="scrollable">
          {purchaseTabs.map((tab) => (
            <Tab key={tab} label={translate.get(labels[tab])} sx={tabStyle} />
          ))}
        </Tabs>
      }
    >
      <Box {...swipe} sx={{ height: '100%' }}>
        <LazyIndexedStack index={shown} pages={purchaseTabs.map((tab) => build[tab])} />
      </Box>
    </AppScaffold>
  )
}

/** The tabs share the width of the page. With a large font size, they become wider and can be scrolled. */
const tabStyle = { flex: '1 0 auto', minWidth: 0, maxWidth: 'none', paddingInline: '8px' }
