import { expect, it } from 'vitest'
import { Translate } from '@/core/texts/translate'
import { rial, rialFromToman } from '@/domain/payments/rial'
import { walletMoney } from './wallet_money'

it.each([
  [0, '۰ تومان', '0 toman'],
  [1, '۰٫۱ تومان', '0.1 toman'],
  [15, '۱٫۵ تومان', '1.5 toman'],
  [123_450.9, '۱۲٬۳۴۵ تومان', '12,345 toman'],
  [-50, '‎−۵ تومان', '-5 toman'],
  [9_999_999_999_999_990, '۹۹۹٬۹۹۹٬۹۹۹٬۹۹۹٬۹۹۹ تومان', '999,999,999,999,999 toman'],
])('%d rials are shown as %s and %s', (amount, persian, english) => {
  const shown = (['fa', 'en'] as const).map((language) => walletMoney(new Translate(language), rial(amount)))
  expect(shown).toEqual([persian, english])
})

it.each([
  ['۱۲٬۳۴۵', 123_450],
  ['12,345', 123_450],
  ['٩', 90],
  ['999999999999999', 9_999_999_999_999_990],
  ['1000000000000000', null],
  ['99999999999999999999', null],
  ['0', null],
  ['', null],
  ['1.5', null],
  ['-5', null],
])('%s toman are %s rials', (typed, amount) => {
  expect(rialFromToman(typed)).toBe(amount)
})
