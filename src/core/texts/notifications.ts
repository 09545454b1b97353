import { defineTexts } from './define_texts'

/** The notification inbox, the notifications that the phone shows, and the notification service’s errors. */
export const notifications = defineTexts({
  'notifications.title': ['اعلان‌ها', 'Notifications'],
  'notifications.system': ['پیام‌های سیستم', 'System messages'],
  'notifications.announcements': ['اطلاعیه‌ها', 'Announcements'],
  'notifications.user': ['کاربر', 'User'],
  'notifications.empty': ['هنوز اعلانی ندارید.', 'No notifications yet.'],
  'notifications.failed': ['اعلان‌ها دریافت نشدند.', 'Notifications could not be loaded.'],
  'notifications.retry': ['تلاش دوباره', 'Retry'],
  'notifications.more': ['نمایش بیشتر', 'Load more'],
  'notifications.open': ['باز کردن', 'Open'],
  'notifications.close': ['بستن', 'Close'],
  'notifications.leave_workout': [
    'با باز کردن این اعلان، جلسه تمرین بسته می‌شود. پیشرفت شما ذخیره شده است.',
    'Opening this notification closes the workout session. Your progress is saved.',
  ],
  'notifications.target_unavailable': [
    'مقصد این اعلان در دسترس نیست.',
    'This notification destination is unavailable.',
  ],

  'notifications.chat_title': ['پیام جدید', 'New message'],
  'notifications.chat_body': ['یک پیام جدید دارید.', 'You have a new message.'],
  'notifications.system_title': ['پیام سیستم', 'System message'],
  'notifications.system_body': ['یک پیام جدید از سیستم دارید.', 'You have a new system message.'],
  'notifications.announcement_title': ['اطلاعیه', 'Announcement'],
  'notifications.announcement_body': ['یک اطلاعیه جدید دارید.', 'You have a new announcement.'],
  'notifications.app_update.title': ['نسخه جدید برنامه', 'App update'],
  'notifications.app_update.body': [
    'نسخه جدیدی از تاورا آماده است.',
    'A new version of Tavora is available.',
  ],
  'notifications.collaboration_requested.title': ['درخواست همکاری', 'Collaboration request'],
  'notifications.collaboration_requested.body': [
    'یک درخواست همکاری جدید دریافت کردید.',
    'You received a new collaboration request.',
  ],
  'notifications.collaboration_approved.title': ['همکاری پذیرفته شد', 'Collaboration approved'],
  'notifications.collaboration_approved.body': [
    'درخواست همکاری شما پذیرفته شد.',
    'Your collaboration request was approved.',
  ],
  'notifications.collaboration_rejected.title': ['نتیجه درخواست همکاری', 'Collaboration result'],
  'notifications.collaboration_rejected.body': [
    'درخواست همکاری شما پذیرفته نشد.',
    'Your collaboration request was declined.',
  ],
  'notifications.program_assigned.title': ['برنامه تمرینی جدید', 'New training program'],
  'notifications.program_assigned.body': [
    'یک برنامه تمرینی به شما تخصیص داده شد.',
    'A training program has been assigned to you.',
  ],

  'notifications.errors.invalid_device': [
    'ثبت این دستگاه معتبر نیست.',
    'The device registration is invalid.',
  ],
  'notifications.errors.stale_installation': [
    'شناسه نصب برنامه قدیمی است.',
    'The installation identifier is out of date.',
  ],
  'notifications.errors.device_limit_reached': [
    'تعداد دستگاه‌های ثبت‌شده به سقف رسیده است.',
    'The maximum number of registered devices has been reached.',
  ],
  'notifications.errors.stale_registration': [
    'ثبت این دستگاه قدیمی است.',
    'The device registration is out of date.',
  ],
  'notifications.errors.installation_already_registered': [
    'این نصب از قبل ثبت شده است.',
    'This installation is already registered.',
  ],
  'notifications.errors.invalid_broadcast_audience': [
    'مخاطبان این اعلان معتبر نیستند.',
    'The notification audience is invalid.',
  ],
  'notifications.errors.broadcast_id_conflict': [
    'این شناسه اعلان از قبل محتوای دیگری دارد.',
    'This notification ID already has different content.',
  ],
  'notifications.errors.invalid_recipients_batch': [
    'فهرست گیرندگان معتبر نیست.',
    'The recipient list is invalid.',
  ],
  'notifications.errors.broadcast_not_found': ['اطلاعیه پیدا نشد.', 'The announcement was not found.'],
  'notifications.errors.audience_frozen': [
    'مخاطبان این اعلان دیگر قابل تغییر نیستند.',
    'This notification audience can no longer be changed.',
  ],
  'notifications.errors.audience_not_ready': [
    'آماده‌سازی مخاطبان هنوز تمام نشده است.',
    'Audience preparation has not finished.',
  ],
  'notifications.errors.invalid_broadcast_transition': [
    'این کار در وضعیت فعلی اعلان مجاز نیست.',
    'This action is not allowed in the current notification state.',
  ],
  'notifications.errors.fcm_payload_size': [
    'مجموع ترجمه‌های اعلان بیش از حد بزرگ است. متن را کوتاه‌تر کنید.',
    'The combined notification translations are too large. Shorten the text.',
  ],
  'notifications.errors.event_id_conflict': [
    'این شناسه رویداد قبلاً با محتوای دیگری استفاده شده است.',
    'The event ID was already used with different content.',
  ],
  'notifications.errors.invalid_payload': [
    'ساختار یا ترجمه‌های اعلان معتبر نیست.',
    'The notification structure or translations are invalid.',
  ],
  'notifications.errors.invalid_cursor': ['صفحه درخواستی معتبر نیست.', 'The requested page is invalid.'],
  'notifications.errors.unknown_segment': [
    'نوع گروه مخاطبان معتبر نیست.',
    'The audience segment type is invalid.',
  ],
  'notifications.errors.invalid_audience_response': [
    'مخاطبان اعلان دریافت نشدند.',
    'The notification audience could not be loaded.',
  ],
  'notifications.errors.payload_size': ['حجم درخواست بیش از حد بزرگ است.', 'The request is too large.'],
  'notifications.errors.invalid_source_signature': [
    'فرستنده اعلان معتبر نیست.',
    'The notification source is invalid.',
  ],
  'notifications.errors.empty_envelope': ['درخواست اعلان خالی است.', 'The notification request is empty.'],
  'notifications.errors.source_not_authorized': [
    'این فرستنده اجازه ارسال این اعلان را ندارد.',
    'The source cannot send this notification.',
  ],
})
