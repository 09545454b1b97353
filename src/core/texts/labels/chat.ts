import { defineTexts } from '../define_texts'

/** Conversations, their media, and who is there. */
export const chatLabels = defineTexts({
  'label.message': ['پیام', 'Message'],
  'label.message_not_found': ['پیام پیدا نشد', 'Message not found'],
  'label.load_messages': ['دریافت پیام‌ها', 'Load messages'],
  'label.show_messaging_page': ['رفتن به گفت‌وگو', 'Show messaging page'],
  'label.mark_as_read': ['علامت‌گذاری به‌عنوان خوانده‌شده', 'Mark as read'],
  'label.delete_chat': ['حذف گفت‌وگو', 'Delete chat'],
  'label.delete_chats_confirm': [
    'گفت‌وگوهای انتخاب‌شده با همه پیام‌هایشان حذف شوند؟ این کار برگشت‌پذیر نیست.',
    'Delete the selected chats with all their messages? This cannot be undone.',
  ],
  'label.you': ['شما', 'You'],
  'label.user': ['کاربر', 'User'],
  'label.other_user': ['کاربر دیگر', 'Other user'],

  'label.search.enter_user_name': ['جست‌وجو با نام کاربری…', 'Search by username…'],
  'label.search.clear': ['پاک کردن جست‌وجو', 'Clear search'],
  'label.search.no_results': ['کاربری پیدا نشد!', 'User not found!'],
  'label.search.user_not_found': ['کاربری پیدا نشد!', 'User not found!'],

  'label.private_chat_security': ['امنیت گفت‌وگو', 'Chat security'],
  'label.e2ee_enabled_desc': [
    'پیام‌های این گفت‌وگو را فقط شما و طرف مقابل می‌توانید بخوانید.',
    'Only you and the other person can read the messages in this chat.',
  ],
  'label.e2ee_disabled_desc': [
    'پیام‌های این گفت‌وگو رمزنگاری سرتاسری ندارند.',
    'Messages in this chat are not end-to-end encrypted.',
  ],
  'label.e2ee_on_tooltip': ['رمزنگاری سرتاسری روشن است', 'End-to-end encryption is on'],
  'label.e2ee_off_tooltip': ['رمزنگاری سرتاسری خاموش است', 'End-to-end encryption is off'],
  'label.locked': ['قفل', 'Locked'],
  'label.unlocked': ['باز', 'Unlocked'],
  'label.disappearing_timer': ['پیام‌های زمان‌دار', 'Disappearing messages'],
  'label.off': ['خاموش', 'Off'],
  'label.e2ee_setting_footer': [
    'پیام‌هایی که از این پس می‌فرستید، این مدت پس از دیده‌شدن ناپدید می‌شوند. پیام‌های قبلی تغییری نمی‌کنند.',
    'Messages you send from now on disappear this long after they are seen. Earlier messages do not change.',
  ],

  'label.permission_required': ['دسترسی لازم است', 'Permission required'],
  'label.microphone_permission_denied': [
    'برای ضبط پیام صوتی، به میکروفون دسترسی بدهید',
    'Allow access to the microphone to record a voice message',
  ],
  'label.microphone_permission_permanently_denied_msg': [
    'دسترسی به میکروفون بسته است. برای ضبط پیام صوتی، آن را در تنظیمات فعال کنید.',
    'Access to the microphone is turned off. Allow it in settings to record voice messages.',
  ],
  'label.open_settings': ['باز کردن تنظیمات', 'Open settings'],

  'label.image': ['تصویر', 'Image'],
  'label.voice': ['صدا', 'Voice'],
  'label.chat_video': ['ویدیو', 'Video'],
  'label.photos': ['عکس‌ها', 'Photos'],
  'label.videos': ['ویدیوها', 'Videos'],
  'label.files': ['فایل‌ها', 'Files'],
  'label.no_media': ['هنوز رسانه‌ای نیست', 'No media yet'],
  'label.attach_media': ['پیوست تصویر یا ویدیو', 'Attach an image or video'],
  'label.attach_image': ['تصویر', 'Image'],
  'label.attach_video': ['ویدیو', 'Video'],
  'label.video_max_length': ['حداکثر مدت', 'max length'],
  'label.video_max_size': ['حداکثر حجم', 'max size'],
  'label.video_size_megabytes': ['مگابایت', 'MB'],
  'label.media_stage_preparing': ['آماده‌سازی', 'Preparing'],
  'label.media_stage_encoding': ['فشرده‌سازی', 'Compressing'],
  'label.media_stage_uploading': ['بارگذاری', 'Uploading'],
  'label.media_stage_downloading': ['دریافت', 'Downloading'],
  'label.media_cancel': ['لغو', 'Cancel'],
  'label.media_expired': ['منقضی‌شده', 'Expired'],
  'label.media_image_expired': ['مهلت دیدن این تصویر تمام شده است', 'This image has expired'],
  'label.media_voice_expired': ['مهلت شنیدن این صدا تمام شده است', 'This voice message has expired'],

  'label.chat_action_typing': ['در حال نوشتن…', 'typing…'],
  'label.chat_action_image': ['در حال ارسال تصویر…', 'sending image…'],
  'label.chat_action_audio': ['در حال ارسال صدا…', 'sending voice…'],
  'label.chat_action_file': ['در حال ارسال فایل…', 'sending file…'],
  'label.chat_action_video': ['در حال ارسال ویدیو…', 'sending video…'],
  'label.chat_action_active': ['در حال فعالیت…', 'active…'],

  'label.online': ['برخط', 'Online'],
  'label.offline': ['برون‌خط', 'Offline'],
  'label.last_seen': ['آخرین بازدید {time}', 'last seen {time}'],
  'label.just_now': ['همین حالا', 'just now'],
  'label.minutes_ago': ['{n} دقیقه پیش', '{n} {n:minute|minutes} ago'],
  'label.hours_ago': ['{n} ساعت پیش', '{n} {n:hour|hours} ago'],
  'label.today': ['امروز', 'Today'],
  'label.yesterday': ['دیروز', 'Yesterday'],
  'label.days_ago': ['{n} روز پیش', '{n} {n:day|days} ago'],
  'label.long_time_ago': ['خیلی وقت پیش', 'long time ago'],
  'label.account_deleted': ['حساب حذف‌شده', 'Account deleted'],

  'label.you_blocked_peer_message': [
    'این کاربر را مسدود کرده‌اید. برای ارسال پیام، مسدودی را بردارید.',
    'You blocked this user. Unblock them to send messages.',
  ],
  'label.peer_blocked_me_message': [
    'نمی‌توانید به این کاربر پیام بدهید.',
    'You cannot send messages to this user.',
  ],
})
