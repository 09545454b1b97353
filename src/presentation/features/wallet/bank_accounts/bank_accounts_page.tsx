import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined'
import AddRounded from '@mui/icons-material/AddRounded'
import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import VerifiedRounded from '@mui/icons-material/VerifiedRounded'
import VerifiedUserOutlined from '@mui/icons-material/VerifiedUserOutlined'
import {
  Box,
  Button,
  Divider,
  IconButton,
  ListItemButton,
  ListItemIcon,
  ListItemText,
  Tooltip,
  Typography,
} from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { type FinancialBankAccount, isVerifiedBank } from '@/domain/wallet/financial_bank_account'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { FinancialPage } from '../shared/financial_page'
import { MaskedNumber } from '../shared/masked_number'
import { statusText } from '../shared/wallet_status_badge'
import type { BankAccountsCubit } from './bank_accounts_cubit'
import { BankActionSheet } from './bank_action_sheet'

interface BankAccountsPageProps {
  createCubit: () => BankAccountsCubit
  /** Opens the form for a bank account; null for a new one. */
  onEdit: (account: FinancialBankAccount | null) => void
  /** Opens the verification of a bank account or, for null, of the national ID. */
  onVerify: (account: FinancialBankAccount | null) => void
  onOpenArchive: () => void
}

export function BankAccountsPage({ createCubit, onEdit, onVerify, onOpenArchive }: BankAccountsPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const cubit = useOwned(createCubit)
  const { known, isBusy } = useCubitState(cubit)
  const { identity, banks } = known

  const openActions = async (account: FinancialBankAccount) => {
    const action = await BankActionSheet.show(navigator, account.label)
    if (action === 'edit') onEdit(account)
    if (action === 'verify') onVerify(account)
    if (action !== 'archive') return
    const confirmed = await ConfirmationDialog.show(navigator, {
      title: 'financial.archive_bank',
      message: 'financial.bank_archive_hint',
      confirm: 'financial.confirm',
      cancel: 'label.close',
    })
    if (confirmed) await cubit.archive(account)
  }
  return (
    <FinancialPage
      cubit={cubit}
      title="financial.bank_accounts"
      actions={
        <Tooltip title={translate.get('financial.archived_accounts')}>
          <IconButton onClick={onOpenArchive}>
            <HistoryRounded />
          </IconButton>
        </Tooltip>
      }
      bottom={
        <FormActionBar
          primaryLabel={translate.get('financial.add_bank')}
          primaryIcon={AddRounded}
          onPrimary={identity?.isEnabled ? () => onEdit(null) : undefined}
          onSecondary={() => close()}
          busy={isBusy}
        />
      }
    >
      {identity && !identity.isVerified && <VerificationSteps onIdentity={() => onVerify(null)} />}
      {identity && !identity.isEnabled && (
        <Typography align="center">{translate.get('financial.unavailable')}</Typography>
      )}
      {banks?.length === 0 && (
        <AppFeedback icon={AccountBalanceOutlined} title={translate.get('financial.no_bank_accounts')} />
      )}
      {banks?.map((account) => (
        <BankAccountCard
          key={account.id}
          account={account}
          enabled={!isBusy}
          onActions={() => openActions(account)}
          onVerify={() => onVerify(account)}
        />
      ))}
    </FinancialPage>
  )
}

interface BankAccountCardProps {
  account: FinancialBankAccount
  enabled: boolean
  onActions: () => void
  onVerify: () => void
}

function BankAccountCard({ account, enabled, onActions, onVerify }: BankAccountCardProps) {
  const translate = useTranslate()
  return (
    <AppFormCard>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
        <IconBadge icon={AccountBalanceOutlined} size={44} />
        <WrittenText variant="titleMedium" component="h2" sx={{ flex: 1 }}>
          {account.label}
        </WrittenText>
        <Tooltip title={translate.get('financial.bank_actions')}>
          <IconButton disabled={!enabled} onClick={onActions}>
            <MoreVertRounded />
          </IconButton>
        </Tooltip>
      </Box>
      <Box sx={{ marginTop: '12px' }}>
        <MaskedNumber>{account.maskedIban}</MaskedNumber>
      </Box>
      <Button
        disabled={!enabled}
        startIcon={isVerifiedBank(account) ? <VerifiedRounded /> : <VerifiedUserOutlined />}
        onClick={onVerify}
      >
        {statusText(translate, account.status)}
      </Button>
    </AppFormCard>
  )
}

/** The steps before the first withdrawal: the national ID has to be verified, then a bank account. */
function VerificationSteps({ onIdentity }: { onIdentity: () => void }) {
  const translate = useTranslate()
  return (
    <AppFormCard>
      <ListItemButton onClick={onIdentity}>
        <ListItemIcon>
          <PersonOutlineRounded />
        </ListItemIcon>
        <ListItemText primary={translate.get('financial.verification_step_identity')} />
        <ChevronRightRounded sx={mirroredIcon} />
      </ListItemButton>
      <Divider />
      <Box sx={{ display: 'flex', alignItems: 'center', minHeight: 56, padding: '8px 16px' }}>
        <ListItemIcon>
          <AccountBalanceOutlined />
        </ListItemIcon>
        <ListItemText primary={translate.get('financial.verification_step_bank')} />
      </Box>
    </AppFormCard>
  )
}
