import { formatNumber } from '@/core/formats/format_number'
import type { Translate } from '@/core/texts/translate'

/** An amount as the service sent it: in toman, unless it says otherwise. */
export function priceText(translate: Translate, amount: number, currency: string): string {
  const name = currency === 'IRT' ? translate.get('label.currency_toman') : currency
  return `${formatNumber(amount, translate.language, { grouped: true })} ${name}`
}

/** What is taken off a price, in percent. Neither a little nor almost everything is rounded away. */
export function discountText(language: string, fraction: number): string {
  const format = new Intl.NumberFormat(language, { style: 'percent', maximumFractionDigits: 2 })
  if (fraction < 0.0001) return `\u2039${format.format(0.0001)}`
  if (fraction > 0.9999 && fraction < 1) return `\u203a${format.format(0.9999)}`
  return format.format(fraction)
}

const discountRule = 'discount:'

/** Why a price is what it is. */
export function ruleText(translate: Translate, rule: string): string {
  return rule.startsWith(discountRule)
    ? translate.get('workspace.pricing_discount_code', { code: rule.slice(discountRule.length) })
    : rule
}
