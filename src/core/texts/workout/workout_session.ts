import { defineTexts } from '../define_texts'

/** A run of a training session: its states, its report and the upload of its results. */
export const workoutSession = defineTexts({
  'workout.session.title': ['جلسه تمرین', 'Workout session'],
  'workout.session.show_details': ['نمایش جزئیات جلسه', 'Show session details'],
  'workout.session.start': ['شروع تمرین', 'Start workout'],
  'workout.session.complete': ['پایان جلسه', 'Complete session'],
  'workout.session.load_failed': ['جلسه دریافت نشد', 'Could not load session'],
  'workout.session.rest': ['استراحت', 'Rest'],
  'workout.session.rest_timer': ['زمان‌سنج استراحت', 'Rest timer'],
  'workout.session.rest_round': ['استراحت بین دورها', 'Rest between rounds'],
  'workout.session.version_required': [
    'اطلاعات این جلسه قدیمی است؛ آن را به‌روز کنید و دوباره تلاش کنید.',
    'This session is out of date. Refresh it and try again.',
  ],
  'workout.session.not_prepared': [
    'این جلسه هنوز آماده نشده است؛ آن را دوباره از برنامه باز کنید.',
    'This session is not prepared yet. Open it again from the program.',
  ],
  'workout.session.operation_reused': [
    'این درخواست قبلاً ثبت شده است؛ جلسه را به‌روز کنید و دوباره تلاش کنید.',
    'This request was already used. Refresh the session and try again.',
  ],
  'workout.session.preview_changed': [
    'شرایط شروع جلسه تغییر کرده است؛ دوباره آن را بررسی و تأیید کنید.',
    'The conditions for starting this session have changed. Review and confirm them again.',
  ],
  'workout.session.confirm_warnings': [
    'برای شروع جلسه، ابتدا هشدارها را تأیید کنید.',
    'Confirm the warnings before you start the session.',
  ],
  'workout.session.results_required': [
    'برای پایان جلسه، حداقل یک نتیجه ثبت کنید.',
    'Record at least one result to finish the session.',
  ],
  'workout.session.incomplete_reason_required': [
    'دلیل ناقص ماندن جلسه را وارد کنید.',
    'Enter the reason why the session is incomplete.',
  ],
  'workout.session_status.planned': ['برنامه‌ریزی‌شده', 'Planned'],
  'workout.session_status.inprogress': ['در حال انجام', 'In progress'],
  'workout.session_status.completed': ['تکمیل‌شده', 'Completed'],
  'workout.session_status.incomplete': ['ناقص', 'Incomplete'],
  'workout.session_status.skipped': ['انجام‌نشده', 'Skipped'],
  'workout.report.notes': ['یادداشت تمرین (اختیاری)', 'Workout notes (optional)'],
  'workout.report.stages': [
    '{done} از {total} مرحله انجام شد',
    '{done} of {total} {total:stage|stages} completed',
  ],
  'workout.report.recorded_by': ['ثبت‌کننده گزارش', 'Reported by'],
  'workout.report.invalid_stages': [
    'تعداد مرحله‌های انجام‌شده با این جلسه مطابقت ندارد.',
    'The number of completed stages does not match this session.',
  ],
  'workout.report.conflict': [
    'گزارش دیگری برای این جلسه ثبت شده است.',
    'A different report has already been recorded for this session.',
  ],
  'workout.report.occurrence_conflict': [
    'نتیجه این نوبت از برنامه قبلاً ثبت شده است.',
    'The result of this occurrence has already been recorded.',
  ],
  'workout.sync.local': ['روی این دستگاه', 'On this device'],
  'workout.sync.pending': [
    'ذخیره‌شده در این دستگاه؛ در انتظار همگام‌سازی',
    'Saved on this device; waiting to sync',
  ],
  'workout.sync.syncing': ['در حال همگام‌سازی', 'Syncing'],
  'workout.sync.synced': ['همگام‌شده', 'Synced'],
  'workout.sync.blocked': [
    'همگام نشد؛ سرور نتایج را نپذیرفت',
    'Not synced; the server did not accept the results',
  ],
  'workout.sync.access_blocked': [
    'اجازه ارسال این نتایج را ندارید یا برنامه دیگر در دسترس نیست. نتایج روی این دستگاه می‌مانند.',
    'You do not have permission to send these results, or the program is no longer available. They stay on this device.',
  ],
  'workout.sync.conflict': [
    'نتایج این دستگاه و سرور یکسان نیستند',
    'Results on this device and the server differ',
  ],
  'workout.sync.conflict_description': [
    'نتایج این جلسه هم روی این دستگاه و هم روی سرور تغییر کرده است. انتخاب کنید کدام‌یک بماند؛ دیگری حذف می‌شود.',
    'The results of this session changed both on this device and on the server. Choose which to keep; the other will be deleted.',
  ],
  'workout.sync.confirmation_required': [
    'برای همگام‌سازی، تأیید شما لازم است',
    'Your confirmation is needed to sync',
  ],
  'workout.sync.changed_again': [
    'نتایج دوباره تغییر کرده‌اند؛ پیش از انتخاب، آن‌ها را از نو بررسی کنید.',
    'The results have changed again. Review them once more before choosing.',
  ],
  'workout.sync.resolve': ['بررسی اختلاف', 'Review differences'],
  'workout.sync.retry': ['تلاش دوباره', 'Try again'],
  'workout.sync.fetch_server': ['دریافت نتایج سرور', 'Get server results'],
  'workout.sync.remote_unavailable': [
    'نتایج سرور دریافت نشد؛ اتصال اینترنت را بررسی کنید.',
    'Could not get the server results. Check your connection.',
  ],
  'workout.sync.local_results': ['نتایج این دستگاه', 'Results on this device'],
  'workout.sync.server_results': ['نتایج سرور', 'Server results'],
  'workout.sync.use_local': ['نگه داشتن نتایج این دستگاه', 'Keep results on this device'],
  'workout.sync.use_server': ['نگه داشتن نتایج سرور', 'Keep server results'],
  'workout.sync.unsent_title': ['نتایج همگام‌نشده', 'Unsynced results'],
  'workout.sync.logout_warning': [
    'برخی نتایج تمرین هنوز به سرور نرسیده‌اند و روی این دستگاه می‌مانند. برای همگام‌سازی باید دوباره با همین حساب وارد شوید. اگر حساب را حذف کنید، ممکن است این نتایج هرگز ارسال نشوند.',
    'Some workout results have not reached the server yet and stay on this device. To sync them, sign in to the same account again. If you delete the account, they may never be sent.',
  ],
})
