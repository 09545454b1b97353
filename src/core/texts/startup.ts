import { defineTexts } from './define_texts'

export const startup = defineTexts({
  'startup.failed': ['تاورا راه‌اندازی نشد', 'Tavora could not start'],
  'startup.reopen': [
    'برای تلاش دوباره برنامه را ببندید و باز کنید.',
    'Close and reopen the app to try again.',
  ],
  'startup.reload': ['برای تلاش دوباره این صفحه را بارگیری کنید.', 'Reload this page to try again.'],
  'startup.retry': ['تلاش دوباره', 'Try again'],
})
