/*
 * Fixes the exact wording of discounts, amounts and rules, in English and for one amount in
 * Persian.
 */
import { expect, it } from 'vitest'
import { Translate } from '@/core/texts/translate'
import { discountText, priceText, ruleText } from './price_texts'

// 0.00001 is 0.001% and would round to 0%, so a sign marks it as below 0.01%.
it.each([
  [0.25, '25%'],
  [0.3333, '33.33%'],
  [0.00001, '\u20390.01%'],
  [0.99999, '\u203a99.99%'],
  [1, '100%'],
])('writes a discount of %d as %s', (fraction, text) => expect(discountText('en', fraction)).toBe(text))

it('writes amounts in their currency, and names the code of a discount', () => {
  const translate = new Translate('en')
  expect(priceText(translate, 1_250_000, 'IRT')).toBe('1,250,000 Toman')
  expect(priceText(translate, 12.5, 'USD')).toBe('12.5 USD')
  expect(priceText(new Translate('fa'), 1_250_000, 'IRT')).toBe('۱٬۲۵۰٬۰۰۰ تومان')
  expect(ruleText(translate, 'discount:ABC')).toBe('Discount code ABC')
  // Without the 'discount:' prefix, a rule comes back unchanged.
  expect(ruleText(translate, 'first month')).toBe('first month')
})
