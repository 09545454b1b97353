import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import TuneRounded from '@mui/icons-material/TuneRounded'
import { Badge, Box, Button, IconButton, Tooltip } from '@mui/material'
import { useEffect } from 'react'
import { useTranslate } from '@/core/texts/translate'
import {
  isFiltered,
  type WalletActivity,
  type WalletActivityFilter,
  withKind,
} from '@/domain/wallet/wallet_activity'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'
import { PagedList } from '@/presentation/shared/lists/paged_list'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import type { WalletBalanceCubit } from '../shared/wallet_balance_cubit'
import { WalletFilterChips } from '../shared/wallet_filter_chips'
import { ActivityFilterSheet } from './activity_filter_sheet'
import { WalletActivityTile } from './wallet_activity_tile'

interface WalletTransactionsProps {
  role: WorkspaceRoleType
  createActivities: () => PagedCubit<WalletActivity, WalletActivityFilter, number>
  onOpen: (activity: WalletActivity) => void
  /** Absent for athletes, who earn nothing here. */
  withdrawal?: { createBalance: () => WalletBalanceCubit; onWithdraw: () => void }
}

/** The kinds of transactions that each role looks for most. */
const quickKinds = { member: ['Purchase', 'Refund'], mentor: ['Sale', 'Withdrawal'] } as const

/** The list of transactions, as a part of another page. */
export function WalletTransactions({ role, createActivities, onOpen, withdrawal }: WalletTransactionsProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const activities = useOwned(createActivities)
  const { query } = useCubitState(activities)
  useLoadInFront(activities.load)

  const chooseFilter = async () => {
    const filter = await ActivityFilterSheet.show(navigator, query)
    if (filter) await activities.ask(filter)
  }
  return (
    <PagedList
      list={activities}
      keyOf={({ id }) => id}
      gap={12}
      header={
        <Box>
          {withdrawal && <WithdrawalButton {...withdrawal} />}
          <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px' }}>
            <Box sx={{ flex: 1, minWidth: 0 }}>
              <WalletFilterChips
                label={translate.get('financial.type')}
                values={quickKinds[role]}
                selected={query.kind}
                texts="financial.kind."
                onSelected={(kind) => {
                  if (kind !== query.kind) void activities.ask(withKind(query, kind))
                }}
              />
            </Box>
            <Tooltip title={translate.get('label.filters')}>
              <IconButton onClick={chooseFilter}>
                <Badge variant="dot" color="primary" invisible={!isFiltered(query)}>
                  <TuneRounded />
                </Badge>
              </IconButton>
            </Tooltip>
          </Box>
        </Box>
      }
      skeleton={
        <AppShimmer>
          <AppShimmerPlaceholder height={180} radius={20} />
        </AppShimmer>
      }
      empty={
        <AppFeedback
          icon={ReceiptLongOutlined}
          title={translate.get(isFiltered(query) ? 'wallet.no_matching_transactions' : 'wallet.empty')}
        />
      }
    >
      {(activity) => <WalletActivityTile activity={activity} onTap={() => onOpen(activity)} />}
    </PagedList>
  )
}

/** Shown while there is money to withdraw, or a withdrawal in progress. */
function WithdrawalButton({ createBalance, onWithdraw }: NonNullable<WalletTransactionsProps['withdrawal']>) {
  const translate = useTranslate()
  const isInFront = useIsInFront()
  const cubit = useOwned(createBalance)
  const { balance } = useCubitState(cubit)
  useEffect(() => {
    if (isInFront) void cubit.refresh()
  }, [cubit, isInFront])
  if (!balance || (balance.availableRial < 1 && balance.reservedRial < 1)) return null
  return (
    <Button variant="outlined" fullWidth startIcon={<AccountBalanceOutlined />} onClick={onWithdraw}>
      {translate.get('earnings.withdraw')}
    </Button>
  )
}
