import { defineTexts } from '../define_texts'

/** Encryption keys and their backup, two-step verification and blocked users. */
export const securityLabels = defineTexts({
  'label.security_settings_title': ['تنظیمات امنیتی', 'Security Settings'],

  'label.two_factor_auth_title': ['تأیید دومرحله‌ای', 'Two-Factor Authentication'],
  'label.two_factor_auth_subtitle': [
    'با فعال کردن این امکان، امنیت حساب خود را بیشتر کنید',
    'Increase your account security by enabling this feature',
  ],
  'label.two_step_verification': ['تأیید دومرحله‌ای', 'Two-Step Verification'],
  'label.enable_account': ['فعال کردن امنیت حساب', 'Enable Account Security'],
  'label.enable_account_description': [
    'برای امنیت بیشتر، رمز عبور و ایمیل خود را وارد کنید.\nایمیل برای بازیابی لازم است.',
    'For added security, enter your password and email. An email is required for recovery.',
  ],
  'label.disable_security': ['غیرفعال کردن امنیت حساب', 'Disable Security'],
  'label.disable_2fa_description': [
    'برای غیرفعال کردن تأیید دومرحله‌ای، رمز عبور فعلی خود را وارد کنید.',
    'To disable two-step verification, please enter your current password.',
  ],
  'label.new_password': ['رمز عبور جدید', 'New Password'],
  'label.current_password': ['رمز عبور فعلی', 'Current Password'],
  'label.confirm_password': ['تکرار رمز عبور', 'Confirm Password'],
  'label.recovery_email': ['ایمیل بازیابی (الزامی)', 'Recovery Email (Required)'],
  'label.enable_and_activate': ['تأیید و فعال‌سازی', 'Confirm and Enable'],
  'label.two_factor_enabled': ['تأیید دومرحله‌ای فعال شد', 'Two-Factor Authentication Enabled'],
  'label.two_factor_disabled': ['تأیید دومرحله‌ای غیرفعال شد', 'Two-Factor Authentication Disabled'],
  'label.email_required': ['ایمیل را وارد کنید', 'Email is required'],
  'label.invalid_email': ['نشانی ایمیل معتبر نیست', 'Invalid email address'],
  'label.password_required': ['رمز عبور را وارد کنید', 'Password is required'],
  'label.password_min_length': ['رمز عبور باید دست‌کم ۶ نویسه باشد', 'Password must be at least 6 characters'],
  'label.password_mismatch': ['دو رمز عبور یکسان نیستند', 'Passwords do not match'],

  'label.e2ee_title': ['رمزنگاری سرتاسری', 'End-to-end encryption'],
  'label.e2ee_subtitle': [
    'پیام‌ها را فقط شما و طرف مقابل می‌توانید بخوانید',
    'Only you and the other person can read the messages',
  ],
  'label.e2ee_setup_title': ['آماده‌سازی رمزنگاری', 'Setting up encryption'],
  'label.e2ee_setup_description': [
    'کلید رمزنگاری شما در حال آماده‌سازی است. چند لحظه صبر کنید.',
    'Your encryption key is being prepared. This takes a moment.',
  ],
  'label.e2ee_setup_failed_description': [
    'کلید رمزنگاری آماده نشد؛ اتصال خود را بررسی کنید و دوباره تلاش کنید.',
    'Your encryption key could not be prepared. Check your connection and try again.',
  ],

  'label.e2ee_backup_unknown': ['وضعیت نسخه پشتیبان نامشخص است', 'Backup status unknown'],
  'label.e2ee_backup_checking': ['در حال بررسی نسخه پشتیبان…', 'Checking security backup…'],
  'label.e2ee_backup_check_on_entry': [
    'با باز کردن این بخش، وضعیت نسخه پشتیبان بررسی می‌شود.',
    'Backup status is checked when you open this section.',
  ],
  'label.e2ee_backup_check_failed': [
    'نسخه پشتیبان بررسی نشد. اتصال خود را بررسی کنید و دوباره تلاش کنید.',
    'Could not check the backup. Check your connection and try again.',
  ],
  'label.e2ee_backup_flag_sync_failed': [
    'نسخه پشتیبان ذخیره شد، اما وضعیت آن در این دستگاه به‌روز نشد. وضعیت را دوباره بررسی کنید.',
    'Backup saved; local status could not be synchronized. Check the status again.',
  ],
  'label.status_backed_up': ['پشتیبان دارد', 'Backed Up'],
  'label.e2ee_backup_create_title': ['ساخت نسخه پشتیبان پیام‌ها', 'Create Message Backup'],
  'label.e2ee_backup_create_subtitle': [
    'برای بازیابی پیام‌ها در دستگاه‌های دیگر',
    'To restore messages on other devices',
  ],
  'label.e2ee_backup_create_description': [
    'با تعیین رمز، نسخه پشتیبان امنی از کلیدهای شما روی سرور ذخیره می‌شود تا اگر برنامه را دوباره نصب کردید، بتوانید پیام‌هایتان را بازیابی کنید.',
    'By setting a password, a secure backup of your keys is stored on the server so you can recover your messages if you reinstall the app.',
  ],
  'label.e2ee_backup_create_confirm': ['ساخت نسخه پشتیبان امن', 'Create Secure Backup'],
  'label.e2ee_backup_create_success': ['نسخه پشتیبان ساخته شد.', 'Backup created successfully.'],
  'label.e2ee_backup_change_title': ['تغییر رمز پشتیبان', 'Change Backup Password'],
  'label.e2ee_backup_change_subtitle': ['تغییر رمز نسخه پشتیبان کلیدها', 'Change your backup file password'],
  'label.e2ee_backup_change_description': [
    'برای نسخه پشتیبان کلیدهای رمزنگاری خود رمز جدیدی تعیین کنید.',
    'Set a new password for your encryption keys backup file.',
  ],
  'label.e2ee_backup_change_confirm': ['تغییر رمز پشتیبان', 'Change Backup Password'],
  'label.e2ee_backup_change_success': ['رمز پشتیبان تغییر کرد.', 'Backup password changed successfully.'],
  'label.e2ee_backup_security_note': [
    'کلید خصوصی در همین دستگاه با رمز شما قفل می‌شود و این رمز هرگز به سرور ارسال نمی‌شود.',
    'Your password protects the private key on this device and is never sent to the server.',
  ],
  'label.e2ee_backup_password_only_note': [
    'فقط رمز محافظت از نسخه پشتیبان تغییر می‌کند. کلید رمزنگاری شما و دسترسی به پیام‌های فعلی بدون تغییر می‌ماند.',
    'Only the backup protection password changes. Your encryption key and access to current messages stay unchanged.',
  ],
  'label.e2ee_rotate_key_title': ['کلید رمزنگاری هم عوض شود', 'Also rotate the encryption key'],
  'label.e2ee_rotate_key_subtitle': [
    'برای موارد امنیتی خاص؛ در استفاده عادی خاموش بماند.',
    'For exceptional security cases; leave off for normal use.',
  ],
  'label.e2ee_key_rotation_warning': [
    'کلید جدیدی ثبت می‌شود. کلیدهای قبلی، که پیام‌های گذشته با آن‌ها خوانده می‌شوند، فقط در همین دستگاه می‌مانند؛ پیش از ادامه مطمئن شوید سابقه مهم شما در دسترس است.',
    'A new key will be registered. Old keys remain only on this device for historical messages; make sure important history is available before continuing.',
  ],
  'label.backup_password_min_length': [
    'رمز پشتیبان باید دست‌کم ۸ نویسه باشد',
    'Backup password must be at least 8 characters',
  ],
  'label.backup_password_too_long': [
    'رمز پشتیبان باید حداکثر ۱۲۸ نویسه باشد',
    'Backup password must be at most 128 characters',
  ],
  'label.backup_password_too_predictable': [
    'این رمز خیلی آسان حدس زده می‌شود — از تکرار یک نویسه یا نویسه‌های پشت سر هم استفاده نکنید',
    'This password is far too easy to guess — avoid a repeated character or a straight sequence',
  ],
  'label.backup_password_well_known': [
    'این رمز یکی از پرکاربردترین رمزهاست و در چند لحظه شکسته می‌شود',
    'This is one of the most commonly used passwords and would be broken in moments',
  ],
  'label.backup_password_needs_variety': [
    'رمز پشتیبان باید ترکیبی از حروف با رقم یا نشانه باشد',
    'Backup password must mix letters with digits or symbols',
  ],

  'label.identity_recovery_title': ['بازیابی رمزنگاری', 'Encryption recovery'],
  'label.identity_recovery_description': [
    'کلید رمزنگاری این حساب در این دستگاه پیدا نشد.',
    'The encryption key for this account was not found on this device.',
  ],
  'label.identity_recovery_ways': [
    'اگر نسخه پشتیبان دارید، کلید قبلی را با رمز پشتیبان بازیابی کنید. اگر نسخه پشتیبان یا رمز آن را ندارید، می‌توانید کلید جدیدی بسازید.',
    'If you have a backup, restore the previous key using your backup password. Without a backup or its password, you can generate a new key.',
  ],
  'label.identity_web_recovery_description': [
    'کلید رمزنگاری این حساب در این مرورگر نیست. برای خواندن پیام‌های قبلی، آن را با رمز پشتیبان بازیابی کنید.',
    'The encryption key for this account is not in this browser. To read earlier messages, restore it with your backup password.',
  ],
  'label.identity_web_history': ['پیام‌های قبلی', 'Earlier messages'],
  'label.identity_web_history_only': [
    'بازیابی کلید فقط خواندن پیام‌های قبلی را ممکن می‌کند.',
    'Restoring the key only makes earlier messages readable.',
  ],
  'label.identity_no_backup_notice': [
    'برای این حساب نسخه پشتیبانی روی سرور ثبت نشده است و بازیابی ممکن نیست. با ساخت کلید جدید ادامه دهید.',
    'No backup is registered on the server for this account, so recovery is not possible. Continue by generating a new key.',
  ],
  'label.identity_recover': ['بازیابی', 'Recover'],
  'label.identity_reset': ['بازنشانی کلید', 'Reset key'],
  'label.identity_backup_password': ['رمز پشتیبان کلید', 'Key backup password'],
  'label.identity_recovery_password_helper': [
    'همان رمزی را وارد کنید که هنگام ساخت نسخه پشتیبان تعیین کردید.',
    'Enter the same password you used when creating the backup.',
  ],
  'label.identity_new_password': ['رمز پشتیبان جدید', 'New backup password'],
  'label.identity_reset_password_helper': [
    'این رمز از نسخه پشتیبان کلید جدید محافظت می‌کند.',
    'This password will protect the new key backup.',
  ],
  'label.identity_reset_confirm': ['بازنشانی و ساخت کلید جدید', 'Reset and generate new key'],
  'label.identity_reset_warning_title': ['هشدار مهم', 'Important warning'],
  'label.identity_reset_warning_description': [
    'با بازنشانی کلید، پیام‌های قبلی که با کلید قدیمی رمزنگاری شده‌اند دیگر خوانده نمی‌شوند. فقط اگر نسخه پشتیبان ندارید یا رمز آن را فراموش کرده‌اید ادامه دهید.',
    'By resetting the key, previous messages encrypted with the old key will no longer be readable. Proceed only if you have no backup or have forgotten its password.',
  ],
  'label.identity_reset_confirm_loss': [
    'می‌پذیرم که پیام‌های رمزنگاری‌شده قبلی از دست می‌روند.',
    'I acknowledge that previously encrypted messages will be lost.',
  ],

  'label.blocked_users': ['کاربران مسدود', 'Blocked users'],
  'label.blocked_users_subtitle': [
    'مدیریت کاربرانی که این حساب مسدود کرده است',
    'Manage users blocked by this account',
  ],
  'label.no_blocked_users': ['کسی را مسدود نکرده‌اید', 'You have not blocked anyone'],
  'label.blocked_user': ['کاربر مسدود', 'Blocked user'],
  'label.blocked': ['مسدود', 'Blocked'],
  'label.block': ['مسدود کردن', 'Block'],
  'label.unblock': ['رفع مسدودی', 'Unblock'],
  'label.user_blocked': ['کاربر مسدود شد', 'User blocked'],
  'label.user_unblocked': ['مسدودی کاربر برداشته شد', 'User unblocked'],
})
