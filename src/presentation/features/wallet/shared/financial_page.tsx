import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import { Alert, IconButton } from '@mui/material'
import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState, useEffects } from '@/platform/state_holders/hooks'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { WalletPageContent } from '@/presentation/shared/money/wallet_page_content'
import type { Notice } from '@/presentation/shared/notices/notice'
import type { FinancialCubit } from './financial_cubit'

interface FinancialPageProps<Known extends object> {
  cubit: FinancialCubit<Known>
  title: TextKey
  actions?: ReactNode
  /** Shown at the bottom. Hidden, like the content, until the first attempt to load the data has ended. */
  bottom?: ReactNode
  /** Returns a better text for a notice, or null for the usual one. */
  explain?: (notice: Notice) => string | null
  children: ReactNode
}

/** The frame of the pages about identity, bank accounts and withdrawals. Loads again whenever the user comes back. */
export function FinancialPage<Known extends object>({
  cubit,
  title,
  actions,
  bottom,
  explain,
  children,
}: FinancialPageProps<Known>) {
  const translate = useTranslate()
  const { isLoaded, isLoading, failure } = useCubitState(cubit)
  useLoadInFront(cubit.load)
  useEffects(cubit, (notice) =>
    SnackBarHelper.show(explain?.(notice) ?? translate.explain(notice), { type: notice.type }),
  )
  return (
    <AppScaffold title={translate.get(title)} actions={actions} bottom={isLoaded && bottom}>
      <WalletPageContent onRefresh={cubit.load}>
        {isLoaded && failure && (
          <Alert
            severity="warning"
            icon={<CloudOffRounded />}
            action={
              <IconButton
                color="inherit"
                aria-label={translate.get('label.try_again')}
                disabled={isLoading}
                onClick={cubit.load}
              >
                <RefreshRounded />
              </IconButton>
            }
          >
            {translate.explain(failure)}
          </Alert>
        )}
        {isLoaded ? (
          children
        ) : (
          <AppShimmer>
            <AppShimmerPlaceholder height={180} radius={20} />
          </AppShimmer>
        )}
      </WalletPageContent>
    </AppScaffold>
  )
}
