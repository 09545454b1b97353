import { defineTexts } from './define_texts'

/**
 * Error messages for failures, for the codes of services and for form fields. They say what went wrong and, if
 * possible, what to do.
 */
export const errors = defineTexts({
  'errors.unexpected_error': ['خطای پیش‌بینی‌نشده‌ای رخ داد.', 'An unexpected error occurred.'],
  'errors.unknown_error': [
    'خطای ناشناخته‌ای رخ داد. لطفاً کمی بعد دوباره تلاش کنید.',
    'An unknown error occurred. Please try again later.',
  ],
  'errors.server': [
    'خطایی در سرور رخ داد. لطفاً کمی بعد دوباره تلاش کنید.',
    'A server error occurred. Please try again later.',
  ],
  'errors.rate_limit': [
    'تعداد درخواست‌ها زیاد بود؛ کمی صبر کنید و دوباره تلاش کنید.',
    'Too many requests. Wait a moment and try again.',
  ],
  'errors.timeout': ['پاسخی به‌موقع نرسید؛ دوباره تلاش کنید.', 'No answer came in time. Try again.'],
  'errors.not_found': ['مورد درخواستی پیدا نشد.', 'The requested item was not found.'],
  'errors.conflict': [
    'این اطلاعات در این فاصله تغییر کرده است؛ آن را به‌روز کنید و دوباره تلاش کنید.',
    'This information has changed in the meantime. Refresh it and try again.',
  ],
  'errors.payload_too_large': [
    'حجم اطلاعات ارسالی بیش از حد مجاز است؛ آن را کوتاه‌تر کنید.',
    'The information is too large to send. Make it shorter.',
  ],
  'errors.validation': [
    'اطلاعات پذیرفته نشد؛ آن را بررسی کنید و دوباره تلاش کنید.',
    'The information was not accepted. Check it and try again.',
  ],
  'errors.authentication': ['برای ادامه وارد حساب خود شوید', 'Please sign in to continue'],
  'errors.forbidden': ['اجازه انجام این کار را ندارید', 'You do not have permission to perform this action'],
  'forbidden.error': ['اجازه دسترسی به این بخش را ندارید', 'You do not have access to this section'],
  'errors.storage': [
    'خواندن یا ذخیره اطلاعات در این دستگاه انجام نشد؛ دوباره تلاش کنید.',
    'Data could not be read or saved on this device. Try again.',
  ],
  'errors.storage_full': [
    'حافظه دستگاه پر است؛ کمی جا باز کنید و دوباره تلاش کنید.',
    'This device is out of space. Free some and try again.',
  ],

  'errors.network': [
    'اتصال برقرار نشد؛ اینترنت خود را بررسی کنید و دوباره تلاش کنید.',
    'Could not connect. Check your internet connection and try again.',
  ],
  'errors.network.unanswered': [
    'پاسخی نرسید و شاید انجام شده باشد؛ پیش از تلاش دوباره نگاهی بیندازید.',
    'No answer came, and it may have been done. Look before you try again.',
  ],
  'errors.unanswered_repeat': [
    'پاسخی نرسید و شاید انجام شده باشد؛ برای اطمینان همین کار را یک بار دیگر انجام دهید.',
    'No answer came, and it may have been done. Do the same once more to make sure.',
  ],
  'errors.code_unanswered': [
    'پاسخی نرسید و شاید این کد مصرف شده باشد؛ کد تازه‌ای بگیرید.',
    'No answer came, and this code may be used up. Request a new one.',
  ],
  'errors.assigned_before': [
    'این برنامه به این ورزشکار تخصیص داده شده است و فقط پاسخ آن نرسیده بود. پیش از تخصیص دوباره، آن را ببینید.',
    'The athlete has got this program; only the answer had been lost. Look at it before you assign another one.',
  ],
  'errors.draft_saved_before': [
    'این پیش‌نویس پیش‌تر ذخیره شده و فقط پاسخ آن نرسیده بود. اگر دوباره ذخیره کنید، برنامه دیگری ساخته می‌شود.',
    'This draft had been saved before; only the answer was lost. Save again to make another program of it.',
  ],
  'errors.network.no_internet': [
    'به اینترنت وصل نیستید؛ اتصال خود را بررسی کنید.',
    'You are not connected to the internet. Check your connection.',
  ],
  'errors.network.timeout': [
    'برقراری ارتباط بیش از حد طول کشید؛ دوباره تلاش کنید.',
    'The connection took too long. Try again.',
  ],
  'errors.network.send_timeout': [
    'ارسال اطلاعات بیش از حد طول کشید؛ دوباره تلاش کنید.',
    'Sending took too long. Try again.',
  ],
  'errors.network.receive_timeout': [
    'دریافت پاسخ بیش از حد طول کشید؛ دوباره تلاش کنید.',
    'The answer took too long. Try again.',
  ],
  'errors.network.connection_reset': [
    'اتصال قطع شد؛ دوباره تلاش کنید.',
    'The connection was interrupted. Try again.',
  ],
  'errors.network.dns_error': [
    'نشانی سرور پیدا نشد؛ اینترنت خود را بررسی کنید.',
    'The server’s address could not be found. Check your internet connection.',
  ],
  'errors.network.ssl_error': [
    'اتصال امن برقرار نشد؛ تاریخ و ساعت دستگاه و شبکه خود را بررسی کنید.',
    'A secure connection could not be made. Check your device’s date and time, and your network.',
  ],
  'errors.network.cancelled': ['درخواست لغو شد.', 'The request was cancelled.'],

  'errors.download_failed': ['دریافت فایل انجام نشد', 'Download failed'],
  'errors.category_not_empty': [
    'این دسته هنوز حرکت دارد و قابل حذف نیست.',
    'This category still has movements and cannot be deleted.',
  ],
  'errors.file_empty': ['این فایل خالی است', 'This file is empty'],
  'errors.file_gone': ['این فایل دیگر در دسترس نیست', 'This file is no longer available'],
  'errors.file_damaged': ['این فایل آسیب دیده است و باز نمی‌شود', 'This file is damaged and cannot be opened'],
  'errors.file_too_large': ['حجم فایل از سقف ۱۰۰ مگابایت بیشتر است', 'File is larger than the 100 MB limit'],
  'errors.media_source_missing': [
    'فایل اصلی دیگر روی این دستگاه نیست — آن را دوباره ارسال کنید',
    'The original file is no longer on this device — send it again',
  ],
  'errors.text_cut': [
    'اینجا حداکثر {most:,} نویسه جا می‌شود. این بخش جا نشد: «{words}»',
    'There is room for {most:,} characters at most. This did not fit: “{words}”',
  ],
  'errors.video_too_short': ['ویدیو باید دست‌کم ۳ ثانیه باشد', 'The video must be at least 3 seconds long'],
  'errors.video_too_long': [
    'این ویدیو بیش از حد طولانی است؛ بخش کوتاه‌تری از آن را انتخاب کنید',
    'This video is too long. Choose a shorter part of it',
  ],
  'errors.video_sound_lost': [
    'صدای این ویدیو در این گوشی قابل تبدیل نیست و ویدیو بی‌صدا می‌شد؛ آن را با قالب دیگری (مثلاً MP4 با صدای AAC) ذخیره کنید',
    'This phone cannot convert the sound of this video, which would arrive silent. Save it in another format, such as MP4 with AAC sound',
  ],
  'errors.video_load_failed': ['این ویدیو باز نشد', 'This video could not be opened'],

  'errors.invalid_phone_number': ['شماره موبایل معتبر نیست', 'Invalid phone number'],
  'errors.phone_format_invalid': [
    'شماره موبایل درست نوشته نشده است؛ آن را بررسی کنید.',
    'The phone number is not written correctly. Check it.',
  ],
  'errors.send_code_failure': [
    'ارسال کد انجام نشد؛ کمی بعد دوباره تلاش کنید.',
    'The code could not be sent. Try again in a moment.',
  ],
  'errors.request_code_limited': [
    'بیش از حد کد درخواست شده است؛ کمی صبر کنید و دوباره تلاش کنید.',
    'Too many codes were requested. Wait a while and try again.',
  ],
  'errors.invalid_code': [
    'کد تأیید درست نیست؛ آن را بررسی کنید.',
    'The verification code is not correct. Check it.',
  ],
  invalid_otp_token: [
    'کد تأیید نامعتبر است یا منقضی شده؛ کد جدیدی بگیرید.',
    'The verification code is invalid or has expired. Request a new one.',
  ],
  'errors.session_timeout': [
    'مهلت این تأیید تمام شد؛ دوباره کد بگیرید.',
    'The time for this verification is over. Request a new code.',
  ],
  'errors.too_many_attempts': [
    'تعداد تلاش‌های ناموفق زیاد بود؛ کمی صبر کنید و دوباره تلاش کنید.',
    'Too many failed attempts. Wait a while and try again.',
  ],
  'errors.user_not_found': ['کاربر پیدا نشد', 'User not found'],
  'errors.account_deactivated': [
    'حساب شما غیرفعال شده است. لطفاً با پشتیبانی تاورا تماس بگیرید.',
    'Your account has been deactivated. Please contact Tavora support.',
  ],
  'errors.account_already_deleted': ['این حساب قبلاً حذف شده است.', 'This account has already been deleted.'],
  'errors.registration_acceptance_required': [
    'برای ثبت‌نام باید شرایط استفاده و سیاست حریم خصوصی را بپذیرید.',
    'To sign up, you need to accept the Terms of Use and the Privacy Policy.',
  ],
  'errors.policy_link_unavailable': [
    'صفحه باز نشد؛ لطفاً دوباره تلاش کنید.',
    'The page failed to open; please try again.',
  ],

  'warnings.password_required': ['رمز عبور را وارد کنید', 'Password is required'],
  'errors.invalid_password': [
    'رمز عبور درست نیست؛ آن را بررسی کنید.',
    'The password is not correct. Check it.',
  ],
  'errors.current_password_invalid': ['رمز عبور فعلی درست نیست.', 'The current password is not correct.'],
  'errors.password_hash_missing': [
    'برای این حساب رمز عبوری ثبت نشده است.',
    'No password has been set for this account.',
  ],
  'errors.2fa_password_required': [
    'برای این کار رمز دومرحله‌ای خود را وارد کنید.',
    'Enter your two-step password to do this.',
  ],
  'errors.2fa_email_required': [
    'برای تأیید دومرحله‌ای، ایمیل بازیابی لازم است.',
    'Two-step verification needs a recovery email.',
  ],
  'errors.2fa_not_enabled': [
    'تأیید دومرحله‌ای برای این حساب فعال نیست.',
    'Two-step verification is not enabled for this account.',
  ],
  'errors.email_not_registered': [
    'برای این حساب ایمیل بازیابی ثبت نشده است.',
    'No recovery email is registered for this account.',
  ],
  'errors.invalid_email_code': [
    'کد ایمیل درست نیست؛ آن را بررسی کنید.',
    'The code from your email is not correct. Check it.',
  ],
  'errors.recovery_too_many_attempts': [
    'تعداد تلاش‌های بازیابی زیاد بود؛ کمی صبر کنید و از ابتدا شروع کنید.',
    'Too many recovery attempts. Wait a while and start again.',
  ],
  'errors.password_update_failed': [
    'رمز عبور تغییر نکرد؛ دوباره تلاش کنید.',
    'The password was not changed. Try again.',
  ],
  'errors.password_too_short': ['رمز عبور باید دست‌کم ۸ نویسه باشد', 'Password must be at least 8 characters'],
  'errors.password_too_long': [
    'رمز عبور باید حداکثر ۱۰۰ نویسه باشد',
    'Password must be at most 100 characters',
  ],
  'errors.passwords_do_not_match': ['دو رمز عبور یکسان نیستند', 'Passwords do not match'],

  // Codes of the security service that are also the keys of their texts.
  'security.user_profile.conflict': [
    'اطلاعات حساب هم‌زمان در جای دیگری تغییر کرد؛ دوباره تلاش کنید.',
    'The account was changed elsewhere at the same time. Try again.',
  ],
  'security.phone.same_as_current': [
    'شماره جدید با شماره فعلی یکی است.',
    'The new number is the same as the current one.',
  ],
  'security.phone.already_exists': [
    'این شماره برای حساب دیگری ثبت شده است.',
    'This number is registered for another account.',
  ],
  'security.phone.update_failed': [
    'شماره موبایل تغییر نکرد؛ دوباره تلاش کنید.',
    'The phone number was not changed. Try again.',
  ],

  'errors.name_required': ['نام را وارد کنید', 'Name is required'],
  'errors.profile_name_too_long': [
    'این نام بیش از حد طولانی است؛ آن را کوتاه‌تر کنید',
    'This name is too long. Make it shorter',
  ],
  'errors.user_name_invalid_format': [
    'این نام کاربری مجاز نیست؛ با حرف انگلیسی شروع کنید و فقط از حروف و رقم‌های انگلیسی استفاده کنید.',
    'This username is not allowed. Start with a letter and use only letters and numbers.',
  ],
  'errors.user_name_taken': [
    'این نام کاربری را شخص دیگری انتخاب کرده است؛ نام دیگری را امتحان کنید.',
    'This username is already taken. Try another one.',
  ],
  'errors.geography_empty': [
    'فهرست مکان‌ها دریافت نشد؛ دوباره تلاش کنید.',
    'The list of places could not be loaded. Try again.',
  ],
  'error.username_required': ['نام کاربری را وارد کنید', 'Username is required'],
  'error.username_too_short': [
    'نام کاربری باید دست‌کم ۳ نویسه باشد',
    'Username must be at least 3 characters',
  ],
  'error.username_too_long': [
    'نام کاربری باید حداکثر ۲۰ نویسه باشد',
    'Username must be at most 20 characters',
  ],
  'error.username_invalid_format': [
    'نام کاربری باید با حرف انگلیسی شروع شود و فقط شامل حروف و رقم‌های انگلیسی باشد',
    'Username must start with a letter and contain only letters and numbers',
  ],
  'error.full_name_required': ['نام و نام خانوادگی را وارد کنید', 'Full name is required'],
  'error.city_required': ['شهر را انتخاب کنید', 'City is required'],
  'errors.date_incomplete': [
    'روز، ماه و سال را انتخاب کنید یا تاریخ را پاک کنید.',
    'Select the day, month and year, or clear the date.',
  ],

  'errors.profile_photo_upload_pending': [
    'این عکس هنوز در حال بارگذاری است. لطفاً کمی صبر کنید و دوباره تلاش کنید.',
    'This photo is still uploading. Please wait and try again.',
  ],
  'errors.max_profile_reached': [
    'به سقف تعداد عکس‌های نمایه رسیده‌اید؛ برای افزودن عکس جدید، یکی را حذف کنید.',
    'You have reached the limit of profile photos. Delete one to add another.',
  ],
  'errors.gallery_invalid_image': [
    'این عکس قابل استفاده نیست؛ عکس دیگری انتخاب کنید.',
    'This photo cannot be used. Choose another one.',
  ],
  'errors.gallery_file_missing': [
    'فایل این عکس پیدا نشد؛ آن را دوباره انتخاب کنید.',
    'The file of this photo was not found. Choose it again.',
  ],
  'errors.gallery_file_owner': ['این عکس به حساب دیگری تعلق دارد.', 'This photo belongs to another account.'],
  'errors.gallery_upload_incomplete': [
    'بارگذاری عکس کامل نشد؛ دوباره تلاش کنید.',
    'The photo was not fully uploaded. Try again.',
  ],
  'errors.gallery_unavailable': [
    'عکس‌های نمایه اکنون در دسترس نیستند؛ کمی بعد دوباره تلاش کنید.',
    'Profile photos are unavailable right now. Try again later.',
  ],

  'errors.block_self': ['نمی‌توانید خودتان را مسدود کنید.', 'You cannot block yourself.'],
  'errors.block_invalid': ['درخواست مسدود کردن پذیرفته نشد.', 'The request to block was not accepted.'],
  'errors.block_outcome_unknown': [
    'معلوم نشد تغییر مسدودی انجام شده است یا نه؛ پیش از تلاش دوباره، وضعیت کاربر را بررسی کنید.',
    'It is not clear whether blocking was changed. Check the user’s status before you try again.',
  ],

  // For a wrong backup password, the recovery page shows `errors.identity.wrong_backup_password` instead.
  'errors.crypto.key_mismatch': [
    'کلید رمزنگاری مطابقت ندارد. اگر رمز پشتیبان را وارد کرده‌اید، آن را بررسی کنید و دوباره تلاش کنید.',
    'The encryption key does not match. If you entered a backup password, check it and try again.',
  ],
  'errors.crypto.corrupted': [
    'داده رمزنگاری‌شده آسیب دیده است و خوانده نمی‌شود.',
    'The encrypted data is damaged and cannot be read.',
  ],
  'errors.identity.reset_not_confirmed': [
    'برای بازنشانی کلید، باید بپذیرید که پیام‌های رمزنگاری‌شده قبلی از دست می‌روند.',
    'To reset the key, you must acknowledge the loss of previously encrypted messages.',
  ],
  'errors.identity.no_backup': [
    'نسخه پشتیبان کلید رمزنگاری شما روی سرور پیدا نشد. برای ادامه باید کلید را بازنشانی کنید.',
    'No backup of your security key was found on the server. You need to reset the key to continue.',
  ],
  'errors.identity.web_no_backup': [
    'اگر هنوز دستگاهی دارید که پیام‌هایتان در آن است، ابتدا در همان دستگاه نسخه پشتیبان بسازید و بعد اینجا بازیابی کنید.',
    'If you still have a device with your messages, first create a backup on it, then recover here.',
  ],
  'errors.identity.restore_failed': [
    'کلید رمزنگاری بازیابی نشد. لطفاً دوباره تلاش کنید.',
    'The security key could not be restored. Please try again.',
  ],
  'errors.identity.recovered_key_mismatch': [
    'کلید بازیابی‌شده با کلید ثبت‌شده برای این حساب مطابقت ندارد.',
    'The recovered key does not match the one registered for this account.',
  ],
  'errors.identity.wrong_backup_password': [
    'رمز پشتیبان درست نیست؛ آن را بررسی کنید و دوباره تلاش کنید.',
    'The backup password is not correct. Check it and try again.',
  ],
  'errors.identity.changed_elsewhere': [
    'کلید رمزنگاری این حساب در دستگاه دیگری عوض شده است. ابتدا کلید جدید را در این دستگاه بازیابی کنید.',
    'This account’s encryption key was changed on another device. Recover the new key on this device first.',
  ],
  'errors.identity_not_found': [
    'کلید رمزنگاری ثبت‌شده‌ای پیدا نشد.',
    'No registered encryption key was found.',
  ],
  'errors.identity_already_exists': [
    'برای این حساب از قبل کلید رمزنگاری ثبت شده است.',
    'An encryption key is already registered for this account.',
  ],
  'errors.identity_invalid_version': [
    'نسخه کلید رمزنگاری پذیرفته نشد؛ برنامه را ببندید، باز کنید و دوباره تلاش کنید.',
    'The version of the encryption key was not accepted. Close and reopen the app, then try again.',
  ],
  'errors.identity_version_revoked': [
    'این نسخه از کلید رمزنگاری دیگر معتبر نیست.',
    'This version of the encryption key is no longer valid.',
  ],
  'errors.identity_concurrent_change': [
    'کلید رمزنگاری هم‌زمان در دستگاه دیگری تغییر کرد؛ وضعیت نسخه پشتیبان را بررسی کنید و دوباره تلاش کنید.',
    'The encryption key was changed on another device at the same time. Check the backup status and try again.',
  ],
  'error.e2ee_key_mismatch': [
    'این پیام با کلید دیگری رمزنگاری شده و در این دستگاه خوانده نمی‌شود.',
    'This message was encrypted with another key and cannot be read on this device.',
  ],
  'error.e2ee_corrupted_message': [
    'این پیام آسیب دیده است و خوانده نمی‌شود.',
    'This message is damaged and cannot be read.',
  ],
  'error.e2ee_decryption_failed': ['این پیام رمزگشایی نشد.', 'This message couldn’t be decrypted.'],
})
