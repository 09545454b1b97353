import type { Translate } from '@/core/texts/translate'
import { type Rial, tomanOf } from '@/domain/payments/rial'

/** Formats an amount in toman: "۱۲٬۳۴۵ تومان", "12,345 toman". */
export const walletMoney = (translate: Translate, amount: Rial): string =>
  translate.get('wallet.money', { amount: tomanOf(amount) })
