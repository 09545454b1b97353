import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined'
import CheckRounded from '@mui/icons-material/CheckRounded'
import { List, ListItemButton, ListItemIcon, ListItemText } from '@mui/material'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { WrittenText } from '@/presentation/shared/layout/written_text'

interface BankChoiceSheetProps {
  banks: readonly FinancialBankAccount[]
  selectedId: string | null
}

/** Lets the user choose a bank account. Closes with its id. */
export function BankChoiceSheet({ banks, selectedId }: BankChoiceSheetProps) {
  const close = useClose<string>()
  return (
    <>
      <SheetHandle />
      <List
        sx={{
          maxHeight: '70dvh',
          overflow: 'auto',
          padding: '0 8px calc(16px + env(safe-area-inset-bottom))',
        }}
      >
        {banks.map(({ id, label, maskedIban }) => (
          <ListItemButton key={id} selected={id === selectedId} onClick={() => close(id)}>
            <ListItemIcon>
              <AccountBalanceOutlined />
            </ListItemIcon>
            <ListItemText
              primary={<WrittenText variant="inherit">{label}</WrittenText>}
              secondary={<bdi dir="ltr">{maskedIban}</bdi>}
            />
            {id === selectedId && <CheckRounded color="primary" />}
          </ListItemButton>
        ))}
      </List>
    </>
  )
}

BankChoiceSheet.show = (navigator: AppNavigator, label: string, choice: BankChoiceSheetProps) =>
  navigator.push<string>(() => <BankChoiceSheet {...choice} />, { kind: 'sheet', label })
