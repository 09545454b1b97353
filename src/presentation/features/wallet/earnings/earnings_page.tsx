import FilterListRounded from '@mui/icons-material/FilterListRounded'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Alert, Divider, Stack, Typography } from '@mui/material'
import { useEffect, useState } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { EarningSale } from '@/domain/wallet/earning_sale'
import { workspaceName } from '@/domain/workspace/user_workspace'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { AppDropdownField } from '@/presentation/shared/forms/app_dropdown_field'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { FoldedCard } from '@/presentation/shared/layout/folded_card'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { useWorkspaces } from '@/presentation/shared/workspace/use_workspaces'
import type { WalletBalanceCubit } from '../shared/wallet_balance_cubit'
import { AmountRow, AmountRows } from './amount_row'
import { EarningsBalanceCard } from './earnings_balance_card'

interface EarningsPageProps {
  accountId: string
  createBalance: () => WalletBalanceCubit
  /** The sales in one sport, or in all if the query is null. Loading them also refreshes the balance. */
  createSales: () => PagedCubit<EarningSale, string | null, number>
  onWithdraw: () => void
  onOpenBanks: () => void
}

/** A coach's earnings and sales, with buttons to withdraw money. */
export function EarningsPage({
  accountId,
  createBalance,
  createSales,
  onWithdraw,
  onOpenBanks,
}: EarningsPageProps) {
  const translate = useTranslate()
  const isInFront = useIsInFront()
  const { balance } = useCubitState(useOwned(createBalance))
  const sales = useOwned(createSales)
  const { query, items, loading, failure } = useCubitState(sales)
  const [isShown, setShown] = useState(false)
  const [opened] = useState(() => new Set<string>())
  useEffect(() => {
    if (isInFront) void sales.load()
    // Hides the balance when the user leaves the page, so that nobody else sees it afterwards.
    else setShown(false)
  }, [sales, isInFront])

  const sports = new Map(
    useWorkspaces(accountId)
      .workspaces.filter(({ role }) => role === 'mentor')
      .map((workspace) => [workspace.categoryId, workspaceName(workspace, translate.language)]),
  )
  const header = (
    <Stack spacing="12px" sx={{ marginBottom: items.length === 0 ? '12px' : 0 }}>
      <EarningsBalanceCard
        balance={balance}
        isLoading={loading !== null}
        isShown={isShown}
        onToggle={() => setShown(!isShown)}
        onWithdraw={onWithdraw}
        onOpenBanks={onOpenBanks}
      />
      <Typography variant="titleMedium" component="h2">
        {translate.get('earnings.sales')}
      </Typography>
      {sports.size > 1 && (
        <AppDropdownField
          label={translate.get('earnings.workspace_filter')}
          hint={translate.get('earnings.all_workspaces')}
          leadingIcon={FilterListRounded}
          value={query}
          items={[
            { value: null, label: translate.get('earnings.all_workspaces') },
            ...[...sports].map(([value, label]) => ({ value, label })),
          ]}
          enabled={loading === null}
          onChanged={(categoryId) => void sales.ask(categoryId, { keepsOld: true })}
        />
      )}
      {failure && items.length > 0 && (
        <Alert
          severity="error"
          action={<RetryButton color="inherit" sx={{ whiteSpace: 'nowrap' }} onRetry={sales.load} />}
        >
          {translate.explain(failure)}
        </Alert>
      )}
    </Stack>
  )
  return (
    <AppScaffold title={translate.get('earnings.title')} fixed>
      <PagedList
        list={sales}
        keyOf={({ orderId }) => orderId}
        gap={12}
        header={header}
        skeleton={
          <AppShimmer>
            <AppShimmerPlaceholder height={72} radius={16} />
          </AppShimmer>
        }
        empty={
          <AppFeedback
            icon={ReceiptLongOutlined}
            title={translate.get(query === null ? 'earnings.empty' : 'earnings.empty_filtered')}
          />
        }
      >
        {(sale) => (
          <FoldedCard
            icon={ReceiptLongOutlined}
            title={sports.get(sale.categoryId) ?? translate.get('earnings.sale')}
            subtitle={toCalendarDate(sale.createdAtUtc, translate.language)}
            isOpenAtFirst={opened.has(sale.orderId)}
            onToggled={(isOpen) => (isOpen ? opened.add(sale.orderId) : opened.delete(sale.orderId))}
          >
            <SaleAmounts sale={sale} />
          </FoldedCard>
        )}
      </PagedList>
    </AppScaffold>
  )
}

function SaleAmounts({ sale }: { sale: EarningSale }) {
  const translate = useTranslate()
  return (
    <Stack sx={{ padding: '4px 12px 12px' }}>
      <AmountRows>
        <AmountRow label={translate.get('earnings.gross')} amount={walletMoney(translate, sale.grossRial)} />
        <AmountRow
          label={translate.get('earnings.commission')}
          amount={walletMoney(translate, sale.commissionRial)}
        />
        <Divider />
        <AmountRow
          label={translate.get('earnings.net')}
          amount={walletMoney(translate, sale.netRial)}
          isEmphasised
        />
      </AmountRows>
    </Stack>
  )
}
