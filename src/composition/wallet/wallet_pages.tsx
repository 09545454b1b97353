import type { ReactNode } from 'react'
import { VerificationUseCase } from '@/application/wallet/verification_use_case'
import { WithdrawalUseCase } from '@/application/wallet/withdrawal_use_case'
import { forAccount } from '@/core/context/account_context'
import { mapResult, type Result, success } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { EarningSale } from '@/domain/wallet/earning_sale'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import { FinancialVerificationRepository } from '@/domain/wallet/financial_verification_repository'
import { noFilter, type WalletActivity, type WalletActivityFilter } from '@/domain/wallet/wallet_activity'
import { WalletBalanceRepository } from '@/domain/wallet/wallet_balance_repository'
import { WalletFinanceRepository } from '@/domain/wallet/wallet_finance_repository'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { AppNavigator } from '@/platform/navigation/navigator'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { PaymentsRouteBuilder } from '@/presentation/features/payments/routing/payments_route_builder'
import { UserProfileRouteBuilder } from '@/presentation/features/profile/routing/user_profile_route_builder'
import { BankAccountsCubit } from '@/presentation/features/wallet/bank_accounts/bank_accounts_cubit'
import { BankAccountsPage } from '@/presentation/features/wallet/bank_accounts/bank_accounts_page'
import { BankEditorCubit } from '@/presentation/features/wallet/bank_accounts/bank_editor_cubit'
import { BankEditorPage } from '@/presentation/features/wallet/bank_accounts/bank_editor_page'
import { EarningsPage } from '@/presentation/features/wallet/earnings/earnings_page'
import { FinancialHistoryPage } from '@/presentation/features/wallet/history/financial_history_page'
import {
  archivedBank,
  formerIdentity,
  type HistoryEntry,
  presentIdentity,
} from '@/presentation/features/wallet/history/history_entry'
import {
  type VerificationRoute,
  WalletRouteBuilder,
} from '@/presentation/features/wallet/routing/wallet_route_builder'
import { WalletBalanceCubit } from '@/presentation/features/wallet/shared/wallet_balance_cubit'
import { WalletTransactionDetailsPage } from '@/presentation/features/wallet/transactions/wallet_transaction_details_page'
import { WalletTransactions } from '@/presentation/features/wallet/transactions/wallet_transactions'
import { FinancialVerificationCubit } from '@/presentation/features/wallet/verification/financial_verification_cubit'
import { FinancialVerificationPage } from '@/presentation/features/wallet/verification/financial_verification_page'
import { WithdrawalCubit } from '@/presentation/features/wallet/withdrawals/withdrawal_cubit'
import { WithdrawalDetailsCubit } from '@/presentation/features/wallet/withdrawals/withdrawal_details_cubit'
import { WithdrawalDetailsPage } from '@/presentation/features/wallet/withdrawals/withdrawal_details_page'
import { WithdrawalPage } from '@/presentation/features/wallet/withdrawals/withdrawal_page'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

/** Returns the repositories for the account, and functions that open the pages of the wallet. */
function pagesOf(get: Lookup, accountId: string) {
  const finance = forAccount(accountId, get(WalletFinanceRepository))
  const verification = forAccount(accountId, get(FinancialVerificationRepository))
  const balances = forAccount(accountId, get(WalletBalanceRepository))
  const open = (page: () => ReactNode) => get(AppNavigator).push(page)

  const openProfile = () => open(() => get(UserProfileRouteBuilder).buildProfileInfo())
  const openVerification = (bank?: FinancialBankAccount | null) =>
    get(WalletRouteBuilder).openVerification({ accountId, bank: bank ?? undefined })

  const openArchivedBanks = () =>
    open(() => (
      <FinancialHistoryPage
        title="financial.archived_accounts"
        createEntries={() =>
          historyOf(async (page) =>
            mapResult(await verification.getArchivedBanks(page), ({ items, next }) => ({
              items: items.map(archivedBank),
              next,
            })),
          )
        }
      />
    ))
  const openIdentityHistory = () =>
    open(() => (
      <FinancialHistoryPage
        title="financial.identity_history"
        createEntries={() =>
          historyOf(async (page) => {
            const former = await verification.getIdentityHistory(page)
            if (!former.ok) return former
            const { items, next } = former.value
            const entries = items.map(formerIdentity)
            if (page > 1) return success({ items: entries, next })
            return mapResult(await verification.getIdentity(), (identity) => ({
              items: [...presentIdentity(identity), ...entries],
              next,
            }))
          })
        }
      />
    ))

  const openBankEditor = (account: FinancialBankAccount | null) =>
    open(() => <BankEditorPage createCubit={() => new BankEditorCubit(verification, account)} />)

  const buildBanks = () => (
    <BankAccountsPage
      createCubit={() => new BankAccountsCubit(verification)}
      onEdit={openBankEditor}
      onVerify={openVerification}
      onOpenArchive={openArchivedBanks}
    />
  )
  const openBanks = () => open(buildBanks)

  const openWithdrawal = (withdrawalId: string) =>
    open(() => (
      <WithdrawalDetailsPage
        createCubit={() =>
          new WithdrawalDetailsCubit({ accountId, withdrawalId, useCase: get(WithdrawalUseCase), finance })
        }
      />
    ))
  const requestWithdrawal = () =>
    open(() => (
      <WithdrawalPage
        createCubit={() =>
          new WithdrawalCubit({ accountId, useCase: get(WithdrawalUseCase), verification, finance, balances })
        }
        openDetails={openWithdrawal}
        openBanks={openBanks}
        openIdentity={(isMissing) => (isMissing ? openProfile() : openVerification())}
      />
    ))

  const openActivity = (activity: WalletActivity) => {
    const related = activity.relatedId ?? activity.id
    switch (activity.kind) {
      case 'TopUp':
        return open(() => get(PaymentsRouteBuilder).buildReceipt({ accountId, paymentId: related }))
      case 'Withdrawal':
        return openWithdrawal(related)
      default:
        return open(() => <WalletTransactionDetailsPage activity={activity} />)
    }
  }
  return {
    finance,
    verification,
    balances,
    openProfile,
    openVerification,
    openIdentityHistory,
    buildBanks,
    openBanks,
    openBankEditor,
    requestWithdrawal,
    openActivity,
  }
}

const historyOf = (fetch: (page: number) => Promise<Result<Page<HistoryEntry, number>>>) =>
  new PagedCubit<HistoryEntry, null, number>({
    query: null,
    keyOf: ({ id }) => id,
    fetch: (_, page) => fetch(page ?? 1),
  })

export function buildEarnings(get: Lookup, accountId: string): ReactNode {
  const { balances, finance, openBanks, requestWithdrawal } = pagesOf(get, accountId)
  const createSales = () =>
    new PagedCubit<EarningSale, string | null, number>({
      query: null,
      keyOf: ({ orderId }) => orderId,
      fetch: async (categoryId, page) => {
        const [balance, sales] = await Promise.all([
          balances.read({ isForced: true }),
          finance.getSales(categoryId, page ?? 1),
        ])
        return balance.ok ? sales : balance
      },
    })
  return (
    <EarningsPage
      accountId={accountId}
      createBalance={() => new WalletBalanceCubit(balances)}
      createSales={createSales}
      onWithdraw={requestWithdrawal}
      onOpenBanks={openBanks}
    />
  )
}

export const buildBankAccounts = (get: Lookup, accountId: string): ReactNode =>
  pagesOf(get, accountId).buildBanks()

export function buildTransactions(
  get: Lookup,
  { accountId, role }: { accountId: string; role: WorkspaceRoleType },
): ReactNode {
  const { balances, finance, openActivity, requestWithdrawal } = pagesOf(get, accountId)
  const createActivities = () =>
    new PagedCubit<WalletActivity, WalletActivityFilter, number>({
      query: noFilter,
      keyOf: ({ id }) => id,
      fetch: (filter, page) => finance.getActivities(filter, page ?? 1),
    })
  return (
    <WalletTransactions
      role={role}
      createActivities={createActivities}
      onOpen={openActivity}
      withdrawal={
        role === 'mentor'
          ? { createBalance: () => new WalletBalanceCubit(balances), onWithdraw: requestWithdrawal }
          : undefined
      }
    />
  )
}

export function buildVerification(get: Lookup, { accountId, bank }: VerificationRoute): ReactNode {
  const pages = pagesOf(get, accountId)
  const { verification, finance, balances } = pages
  const createCubit = () =>
    new FinancialVerificationCubit({
      accountId,
      bankAccountId: bank?.id ?? null,
      useCase: get(VerificationUseCase),
      verification,
      finance,
      balances,
    })
  return (
    <FinancialVerificationPage
      createCubit={createCubit}
      bank={bank ?? null}
      openProfile={pages.openProfile}
      openIdentity={() => void pages.openVerification()}
      openHistory={() => void pages.openIdentityHistory()}
      editBank={(account) => void pages.openBankEditor(account)}
    />
  )
}
