import { defineTexts } from './define_texts'

/**
 * The frame around every screen: names, connection, drawer, short notices, settings and small menus. Also the buttons
 * of videos.
 */
export const app = defineTexts({
  'brand.name': ['تاورا', 'Tavora'],
  'country.iran': ['ایران', 'Iran'],
  'language.persian': ['فارسی', 'فارسی'],
  'language.english': ['English', 'English'],

  'gate.connecting': ['در حال اتصال', 'Connecting'],
  'gate.syncing': ['در حال به‌روزرسانی', 'Updating'],
  'gate.online': ['برخط', 'Online'],
  'gate.offline': ['برون‌خط', 'Offline'],
  'gate.wait_for_network': ['در انتظار شبکه', 'Waiting for network'],
  'gate.error': ['خطا', 'Error'],
  'gate.retry_exhausted': ['اتصال برقرار نشد؛ دوباره تلاش کنید', 'Connection failed; try again'],

  'drawer.current_account': ['حساب جاری', 'Current account'],
  'drawer.switch_account': ['تغییر حساب', 'Switch account'],
  'drawer.choose_workspace': ['انتخاب فعالیت ورزشی', 'Choose a sports activity'],
  'drawer.switch_workspace': ['تغییر فعالیت ورزشی', 'Switch sports activity'],
  'drawer.athlete': ['ورزشکار', 'Athlete'],
  'drawer.history_only': ['دسترسی به سوابق', 'History access'],

  'settings.notifications_all_accounts': [
    'اعلان‌های همه حساب‌ها در همین دستگاه',
    'Notifications for all accounts on this device',
  ],
  'settings.notifications_while_open': [
    'اعلان‌های همه حساب‌ها، فقط تا وقتی برنامه باز است',
    'For all accounts, only while the app is open',
  ],
  'settings.notifications_permission_denied': [
    'برای دریافت اعلان، مجوز آن را در تنظیمات سیستم فعال کنید',
    'Allow notifications in system settings to receive alerts',
  ],
  'settings.notifications_save_failed': [
    'تنظیم اعلان‌ها ذخیره نشد؛ دوباره تلاش کنید',
    'Could not save notification settings; try again',
  ],

  'info.send_code_successfully': ['کد ارسال شد', 'Code sent successfully'],
  'info.recovery_email_code_sent': [
    'کد بازیابی به ایمیل شما ارسال شد',
    'The recovery code was sent to your email',
  ],
  'info.password_reset_successfully': ['رمز عبور تغییر کرد', 'Password changed successfully'],
  'info.profile_saved': ['نمایه ذخیره شد', 'Profile saved'],
  'info.user_name_not_found': ['نام کاربری پیدا نشد!', 'Username not found!'],

  'menu.cancel_send': ['لغو ارسال', 'Cancel sending'],
  'menu.retry': ['ارسال دوباره', 'Send again'],
  'menu.reply': ['پاسخ', 'Reply'],
  'menu.copy': ['کپی', 'Copy'],
  'menu.delete': ['حذف', 'Delete'],
  'menu.delete_confirm_title': ['حذف پیام', 'Delete message'],
  'menu.delete_confirm_message': [
    'این پیام حذف شود؟ این کار برگشت‌پذیر نیست.',
    'Delete this message? This cannot be undone.',
  ],

  'media.video.play': ['پخش ویدیو', 'Play video'],
  'media.video.full_screen': ['نمایش تمام‌صفحه', 'Full screen'],
  'media.video.pause': ['توقف ویدیو', 'Pause video'],
})
