import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined'
import AccountBalanceWalletOutlined from '@mui/icons-material/AccountBalanceWalletOutlined'
import PaymentsOutlined from '@mui/icons-material/PaymentsOutlined'
import VisibilityOffOutlined from '@mui/icons-material/VisibilityOffOutlined'
import VisibilityOutlined from '@mui/icons-material/VisibilityOutlined'
import { Box, Button, Divider, IconButton, Stack, Tooltip, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { Rial } from '@/domain/payments/rial'
import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppSectionHeader } from '@/presentation/shared/layout/app_section_header'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { AmountRow, AmountRows } from './amount_row'

interface EarningsBalanceCardProps {
  /** Null until it has been loaded once. */
  balance: WalletBalance | null
  isLoading: boolean
  isShown: boolean
  onToggle: () => void
  onWithdraw: () => void
  onOpenBanks: () => void
}

/** A coach's earnings. The amounts are hidden until the user wants to see them. */
export function EarningsBalanceCard({
  balance,
  isLoading,
  isShown,
  onToggle,
  onWithdraw,
  onOpenBanks,
}: EarningsBalanceCardProps) {
  const translate = useTranslate()
  const money = (amount: Rial) => (isShown ? walletMoney(translate, amount) : '••••••')
  return (
    <AppFormCard>
      <Stack spacing="16px">
        {balance && (
          <>
            <AppSectionHeader
              icon={AccountBalanceWalletOutlined}
              title={translate.get('earnings.available_balance')}
              trailing={
                <Tooltip title={translate.get(isShown ? 'earnings.hide_amounts' : 'earnings.show_amounts')}>
                  <IconButton onClick={onToggle}>
                    {isShown ? <VisibilityOffOutlined /> : <VisibilityOutlined />}
                  </IconButton>
                </Tooltip>
              }
            />
            <Typography
              variant="headlineMedium"
              component="p"
              color="textPrimary"
              sx={{ fontWeight: 700, overflowWrap: 'anywhere' }}
            >
              {money(balance.availableRial)}
            </Typography>
            {(balance.pendingRial > 0 || balance.reservedRial > 0) && (
              <AmountRows>
                {balance.pendingRial > 0 && (
                  <AmountRow
                    label={translate.get('earnings.blocked_balance')}
                    amount={money(balance.pendingRial)}
                  />
                )}
                {balance.pendingRial > 0 && balance.reservedRial > 0 && <Divider />}
                {balance.reservedRial > 0 && (
                  <AmountRow
                    label={translate.get('earnings.payout_pending')}
                    amount={money(balance.reservedRial)}
                  />
                )}
              </AmountRows>
            )}
            {balance.debtRial > 0 && (
              <Typography variant="bodySmall">{translate.get('earnings.debt_hint')}</Typography>
            )}
          </>
        )}
        {!balance && isLoading && (
          <AppShimmer>
            <AppShimmerPlaceholder height={100} radius={12} />
          </AppShimmer>
        )}
        {/* The buttons are side by side if both fit, which depends on the size of the text. */}
        <Box
          sx={{
            display: 'flex',
            flexWrap: 'wrap',
            gap: '8px',
            '& > *': { flex: '1 1 auto', whiteSpace: 'nowrap' },
          }}
        >
          <Button variant="filled" startIcon={<PaymentsOutlined />} onClick={onWithdraw}>
            {translate.get('earnings.withdraw')}
          </Button>
          <Button variant="outlined" startIcon={<AccountBalanceOutlined />} onClick={onOpenBanks}>
            {translate.get('earnings.my_bank_accounts')}
          </Button>
        </Box>
      </Stack>
    </AppFormCard>
  )
}
