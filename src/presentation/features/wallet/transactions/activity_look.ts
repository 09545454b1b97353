import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined'
import AddCardRounded from '@mui/icons-material/AddCardRounded'
import CallMadeRounded from '@mui/icons-material/CallMadeRounded'
import CallReceivedRounded from '@mui/icons-material/CallReceivedRounded'
import VerifiedUserOutlined from '@mui/icons-material/VerifiedUserOutlined'
import type { SvgIcon } from '@mui/material'
import type { Translate } from '@/core/texts/translate'
import type { WalletActivity } from '@/domain/wallet/wallet_activity'

export const kindText = (translate: Translate, { kind }: WalletActivity): string =>
  translate.getByName(`financial.kind.${kind}`)

export function kindIcon({ kind, isCredit }: WalletActivity): typeof SvgIcon {
  switch (kind) {
    case 'TopUp':
      return AddCardRounded
    case 'Withdrawal':
      return AccountBalanceOutlined
    case 'VerificationFee':
      return VerifiedUserOutlined
    default:
      return isCredit ? CallReceivedRounded : CallMadeRounded
  }
}
