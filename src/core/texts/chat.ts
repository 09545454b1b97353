import { defineTexts } from './define_texts'

/** Notices, choices and errors of the chat list and of a conversation. */
export const chat = defineTexts({
  'chat.empty.title': ['هنوز گفت‌وگویی ندارید', 'No conversations yet'],
  'chat.empty.description': ['برای شروع گفت‌وگو، + را بزنید.', 'Tap + to start a conversation.'],
  'chat.inbox_timed_message': ['🔥 پیام زمان‌دار', '🔥 Timed message'],
  'chat.inbox_preview_pending': ['در حال دریافت پیش‌نمایش', 'Loading preview'],
  'chat.opening_message': ['در حال باز کردن پیام…', 'Opening this message…'],
  'chat.history_sync_needed': [
    'بخشی از پیام‌ها هنوز دریافت نشده است',
    'Some messages have not been loaded yet',
  ],

  'chat.loadNewer': ['ادامه دریافت پیام‌های جدیدتر', 'Continue loading newer messages'],
  'chat.jumpToLatest': ['پرش مستقیم به تازه‌ترین پیام‌ها', 'Jump directly to latest messages'],
  'chat.jumpSeenHint': [
    'با پرش مستقیم، پیام‌هایی که از آن‌ها می‌گذرید ممکن است خوانده‌شده ثبت شوند.',
    'Jumping may mark skipped messages as read.',
  ],
  'chat.newerHistoryFailed': ['بازیابی پیام‌های جدیدتر انجام نشد.', 'Could not recover newer messages.'],
  'chat.scrollToLatest': ['رفتن به آخرین پیام', 'Go to the latest message'],

  'chat.show_more': ['ادامه متن', 'Show more'],
  'chat.quote': ['نقل‌قول', 'Quote'],
  'chat.messages': ['پیام‌ها', 'Messages'],
  'chat.unread': ['{n} پیام خوانده‌نشده', '{n} unread {n:message|messages}'],
  'chat.many_unread': ['بیش از {n} پیام خوانده‌نشده', 'More than {n} unread messages'],
  'chat.message_actions': ['کارهای این پیام', 'Message actions'],
  'chat.status.sending': ['در حال ارسال', 'Sending'],
  'chat.status.sent': ['ارسال شد', 'Sent'],
  'chat.status.seen': ['دیده شد', 'Seen'],
  'chat.status.failed': ['ارسال نشد', 'Not sent'],

  'chat.record_voice': ['ضبط پیام صوتی', 'Record a voice message'],
  'chat.hold_to_record': ['برای ضبط، دکمه را نگه دارید', 'Hold the button to record'],
  'chat.recording_too_short': [
    'صدا خیلی کوتاه بود؛ وقتی زمان‌سنج راه افتاد صحبت کنید',
    'That was too short. Speak while the timer is running',
  ],
  'chat.recording_allowed': [
    'میکروفون آماده است؛ برای ضبط، دکمه را نگه دارید',
    'The microphone is ready. Hold the button to record',
  ],
  'chat.recording_first': ['اول ضبط صدا را تمام کنید', 'Finish your recording first'],
  'chat.discard_recording': ['این صدا دور انداخته شود؟', 'Discard this recording?'],
  'chat.discard_recording_confirm': ['هنوز چیزی ارسال نشده است.', 'Nothing has been sent yet.'],
  'chat.keep_recording': ['نگه داشتن صدا', 'Keep it'],
  'chat.recording_interrupted': [
    'میکروفون قطع شد؛ صدای ضبط‌شده را ارسال کنید یا دور بیندازید',
    'The microphone stopped. Send or discard what you recorded',
  ],
  'chat.recording_failed': ['صدا ضبط نشد؛ دوباره تلاش کنید', 'The recording failed. Please try again'],
  'chat.recording_waits': [
    'صدای ضبط‌شده هنوز در دستگاه ذخیره نشده است؛ کمی جا باز کنید تا خودش ارسال شود',
    'This device could not store your recording yet. Free some space, and it will be sent by itself',
  ],
  'chat.no_room_for_messages': [
    'پیام‌های تازه در دستگاه ذخیره نشده‌اند؛ کمی جا باز کنید تا خودشان برسند',
    'This device could not store your new messages. Free some space, and they will come by themselves',
  ],
  'chat.peer_deleted': ['این حساب حذف شده است.', 'This account has been deleted.'],

  'chat.edit_message': ['ویرایش پیام', 'Edit message'],
  'chat.edited': ['ویرایش‌شده', 'edited'],
  'chat.delete_for_everyone': ['برای طرف مقابل هم حذف شود', 'Also delete for the other person'],
  'chat.clear_history': ['پاک کردن سابقه', 'Clear history'],
  'chat.clear_history_confirm': [
    'سابقه پیام‌ها پاک شود؟ گفت‌وگو در فهرست شما می‌ماند.',
    'Clear message history? The conversation stays in your list.',
  ],
  'chat.written_since_clearing': [
    'شاید پس از پاک کردن این گفت‌وگو پیام تازه‌ای رسیده باشد. پیام‌های تازه هم پاک شوند؟ اگر بمانند، سابقه فقط در این گوشی پاک می‌ماند.',
    'New messages may have come after you cleared this chat. Clear them too? If you keep them, the history stays cleared on this phone only.',
  ],
  'chat.written_since_clearing_for_both': [
    'شاید پس از پاک کردن این گفت‌وگو پیام تازه‌ای رسیده باشد. همه پیام‌ها تا همین لحظه برای هر دو نفر پاک شوند؟ اگر بمانند، سابقه فقط در این گوشی پاک می‌ماند.',
    'New messages may have come after you cleared this chat. Clear everything up to now, for both of you? If you keep them, the history stays cleared on this phone only.',
  ],
  'chat.clear_new_too': ['پیام‌های تازه هم پاک شوند؟', 'Clear the new messages too?'],
  'chat.clear_new': ['پاک شوند', 'Clear them'],
  'chat.keep_new': ['بمانند', 'Keep them'],
  'chat.history_cleared': ['سابقه پاک شد', 'History cleared'],
  'chat.copied': ['متن کپی شد', 'Text copied'],
  'chat.request_sent': ['درخواست گفت‌وگو ارسال شد', 'Chat request sent'],
  'chat.action.buy_subscription': ['تهیه اشتراک', 'Get a subscription'],

  'chat.words_waiting': [
    'متن ارسال‌نشده قبلی پس از ارسال این پیام برمی‌گردد.',
    'Your earlier unsent text comes back once you have sent this one.',
  ],
  'chat.error.message_not_sent': ['پیام ارسال نشد', 'Message not sent'],
  'chat.error.subscription_required': [
    'برای شروع گفت‌وگو، اشتراک تهیه کنید.',
    'Get a subscription to start a conversation.',
  ],
  'chat.error.subscription_unavailable': [
    'وضعیت اشتراک شما بررسی نشد؛ کمی بعد پیام را دوباره ارسال کنید.',
    'Your subscription could not be checked. Send the message again in a moment.',
  ],
  'chat.error.conversation_permission_denied': [
    'برای ادامه گفت‌وگو، منتظر پاسخ طرف مقابل بمانید.',
    'Wait for the other person to reply before continuing the conversation.',
  ],
  'chat.error.peer_not_signed_in': [
    'این کاربر هنوز وارد برنامه نشده است و نمی‌تواند پیامی بخواند. بعداً دوباره ارسال کنید.',
    'This person has never signed in and cannot read messages yet. Send it again later.',
  ],
  'chat.error.reply_target_deleted': [
    'پیام اصلی برای پاسخ دادن در دسترس نیست.',
    'The original message is unavailable for replies.',
  ],
  'chat.error.revision_conflict': [
    'این پیام در دستگاه دیگری تغییر کرده است. پیام‌ها را به‌روز کنید و دوباره تلاش کنید.',
    'This message changed on another device. Sync and try again.',
  ],
  'chat.error.message_deleted': [
    'این پیام حذف شده و قابل ویرایش نیست.',
    'This message has been deleted and cannot be edited.',
  ],
  'chat.error.already_sent': [
    'این پیام دیگر فرستاده شده است؛ پس از تأیید می‌توانید آن را حذف کنید.',
    'This message has already left. You can delete it once it is confirmed.',
  ],
  'chat.error.not_editable': [
    'این پیام دیگر روی سرور نیست یا قابل ویرایش نیست.',
    'This message is no longer on the server or cannot be edited.',
  ],
  'chat.error.change_failed': [
    'تغییر پیام انجام نشد. لطفاً دوباره تلاش کنید.',
    'The message change failed. Please try again.',
  ],
})
