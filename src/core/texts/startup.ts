import { defineTexts } from './define_texts'

export const startup = defineTexts({
  'startup.failed': ['تاورا راه‌اندازی نشد', 'Tavora could not start'],
  'startup.reload': ['برای تلاش دوباره این صفحه را بارگیری کنید.', 'Reload this page to try again.'],
  'startup.retry': ['تلاش دوباره', 'Try again'],
  'startup.already_open': ['تاورا در پنجره دیگری باز است', 'Tavora is already open in another window'],
  'startup.already_open_hint': [
    'تاورا هر بار در یک پنجره کار می‌کند. اگر همین‌جا ادامه دهید، آن پنجره متوقف می‌شود.',
    'Tavora works in one window at a time. If you continue here, the other one stops.',
  ],
  'startup.use_here': ['ادامه در همین پنجره', 'Use it here'],
  'startup.no_space': [
    'حافظه دستگاه پر است. کمی فضا خالی کنید و دوباره تلاش کنید. اطلاعات شما محفوظ است.',
    'This device is out of storage. Free some space and try again. Your data is safe.',
  ],
  'startup.unsupported': [
    'این مرورگر امکانات لازم را ندارد. تاورا را با نسخه جدید کروم باز کنید.',
    'This browser lacks what Tavora needs. Open Tavora in a recent version of Chrome.',
  ],
})
