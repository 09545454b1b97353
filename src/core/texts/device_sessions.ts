import { defineTexts } from './define_texts'

/** The devices on which an account is signed in. */
export const deviceSessions = defineTexts({
  'sessions.title': ['دستگاه‌ها و نشست‌های فعال', 'Devices and active sessions'],
  'sessions.subtitle': [
    'دستگاه‌های این حساب را مدیریت کنید و از نشست‌ها خارج شوید.',
    'Manage this account’s devices and sign out of sessions.',
  ],
  'sessions.current': ['همین دستگاه', 'This device'],
  'sessions.unknown_device': ['دستگاه ناشناس', 'Unknown device'],
  'sessions.last_login': ['آخرین ورود', 'Last login'],
  'sessions.revoke': ['خروج از نشست', 'Sign out session'],
  'sessions.confirm_current': [
    'در این دستگاه از این حساب خارج می‌شوید؟',
    'Sign out of this account on this device?',
  ],
  'sessions.confirm_other': ['این دستگاه از حساب شما خارج شود؟', 'Sign this device out of your account?'],
  'sessions.pending': [
    'درخواست خروج ثبت شد و در حال انجام است.',
    'Sign-out requested; changes are being applied.',
  ],
  'sessions.ended': ['از حساب {number} خارج شدید.', 'You have been signed out of {number}.'],
  'sessions.account_changed': [
    'حساب تغییر کرده است. این صفحه را دوباره باز کنید.',
    'The account changed. Open this page again.',
  ],
  'sessions.more': ['نمایش بیشتر', 'Load more'],
  'sessions.empty': ['نشست فعالی برای نمایش نیست.', 'No active sessions to display.'],
})
