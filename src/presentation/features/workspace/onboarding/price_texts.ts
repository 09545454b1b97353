import { formatNumber } from '@/core/formats/format_number'
import type { Translate } from '@/core/texts/translate'

/** Returns an amount with its currency. The amount is shown as the service sends it, without any conversion. */
export function priceText(translate: Translate, amount: number, currency: string): string {
  const name = currency === 'IRT' ? translate.get('label.currency_toman') : currency
  return `${formatNumber(amount, translate.language, { grouped: true })} ${name}`
}

/** Returns a discount in percent. Very small ones are not rounded to 0%, nor very large ones to 100%. */
export function discountText(language: string, fraction: number): string {
  const format = new Intl.NumberFormat(language, { style: 'percent', maximumFractionDigits: 2 })
  if (fraction < 0.0001) return `\u2039${format.format(0.0001)}`
  if (fraction > 0.9999 && fraction < 1) return `\u203a${format.format(0.9999)}`
  return format.format(fraction)
}

const discountRule = 'discount:'

/** Explains a rule that has changed the price. Rules that are not known here are shown as the service sends them. */
export function ruleText(translate: Translate, rule: string): string {
  return rule.startsWith(discountRule)
    ? translate.get('workspace.pricing_discount_code', { code: rule.slice(discountRule.length) })
    : rule
}
