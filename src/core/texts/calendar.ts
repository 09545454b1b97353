import { defineTexts } from './define_texts'

/** The names of the months in both calendars. Each language spells the other one’s months by their sound. */
export const calendar = defineTexts({
  'month.jalali.farvardin': ['فروردین', 'Farvardin'],
  'month.jalali.ordibehesht': ['اردیبهشت', 'Ordibehesht'],
  'month.jalali.khordad': ['خرداد', 'Khordad'],
  'month.jalali.tir': ['تیر', 'Tir'],
  'month.jalali.mordad': ['مرداد', 'Mordad'],
  'month.jalali.shahrivar': ['شهریور', 'Shahrivar'],
  'month.jalali.mehr': ['مهر', 'Mehr'],
  'month.jalali.aban': ['آبان', 'Aban'],
  'month.jalali.azar': ['آذر', 'Azar'],
  'month.jalali.dey': ['دی', 'Dey'],
  'month.jalali.bahman': ['بهمن', 'Bahman'],
  'month.jalali.esfand': ['اسفند', 'Esfand'],
  'month.gregorian.january': ['ژانویه', 'January'],
  'month.gregorian.february': ['فوریه', 'February'],
  'month.gregorian.march': ['مارس', 'March'],
  'month.gregorian.april': ['آوریل', 'April'],
  'month.gregorian.may': ['مه', 'May'],
  'month.gregorian.june': ['ژوئن', 'June'],
  'month.gregorian.july': ['ژوئیه', 'July'],
  'month.gregorian.august': ['اوت', 'August'],
  'month.gregorian.september': ['سپتامبر', 'September'],
  'month.gregorian.october': ['اکتبر', 'October'],
  'month.gregorian.november': ['نوامبر', 'November'],
  'month.gregorian.december': ['دسامبر', 'December'],
})
