import { describe, expect, it } from 'vitest'
import { PhoneNumberFormatter } from './phone_number_formatter'

const iranian = new PhoneNumberFormatter('+98')
const edit = (formatter: PhoneNumberFormatter, text: string) => {
  const caret = text.indexOf('|')
  const next = { text: text.replace('|', ''), caret: caret < 0 ? text.length : caret }
  const result = formatter.formatEditUpdate({ text: '', caret: 0 }, next)
  return `${result.text.slice(0, result.caret)}|${result.text.slice(result.caret)}`
}

describe('PhoneNumberFormatter', () => {
  it.each([
    ['', '|'],
    ['9123', '912 3|'],
    ['9123456789', '912 345 6789|'],
    ['912 345 67891', '912 345 6789|'],
    // Prefixes that other applications put before the number.
    ['+98 912-345-6789', '912 345 6789|'],
    ['00989123456789', '912 345 6789|'],
    ['+98 0912 345 6789', '912 345 6789|'],
    ['+98 (0)912 345 67890', '912 345 6789|'],
    ['09123456789', '912 345 6789|'],
    ['۰۹۱۲ ۳۴۵ ۶۷۸۹', '912 345 6789|'],
    ['٩١٢٣٤٥٦٧٨٩', '912 345 6789|'],
    ['\u2066+98 912 345 6789\u2069', '912 345 6789|'],
    // An incomplete number is left as it is.
    ['0912345', '091 234 5|'],
    ['98912345', '989 123 45|'],
    // A correction in the middle.
    ['912 5|45 6789', '912 5|45 6789'],
    ['912 |45 6789', '912| 456 789'],
    ['912 3|345 6789', '912 3|34 5678'],
    ['912|345 6789', '912| 345 6789'],
  ])('formats "%s" as "%s"', (typed, shown) => {
    expect(edit(iranian, typed)).toBe(shown)
  })

  it.each(['9123456789', '09123456789', '989123456789', '9809123456789', '00989123456789'])(
    'formats %s correctly while it is typed digit by digit',
    (number) => {
      const typed = [...number].reduce((text, digit) => edit(iranian, text.replace('|', digit)), '|')
      expect(typed).toBe('912 345 6789|')
    },
  )

  it('groups the numbers of other countries by three, up to 15 digits', () => {
    expect(edit(new PhoneNumberFormatter('+90'), '0123456789012345')).toBe('012 345 678 901 234|')
  })
})
