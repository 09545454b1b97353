import { defineTexts } from '../define_texts'

/** Running a session step by step, and the trial run of the preview. */
export const workoutExecution = defineTexts({
  'workout.execution.confirm_start': ['تأیید زمان تمرین', 'Confirm training schedule'],
  'workout.execution.continue': ['تأیید و ادامه', 'Confirm and continue'],
  'workout.execution.warning.before_start': [
    'تاریخ شروع برنامه هنوز نرسیده است. این تمرین به‌عنوان تمرین زودتر از موعد ثبت می‌شود.',
    'The program start date has not arrived. This will be recorded as an early workout.',
  ],
  'workout.execution.warning.after_end': [
    'تاریخ پایان برنامه گذشته است. جلسه‌های باقی‌مانده همچنان در دسترس‌اند.',
    'The program end date has passed. Remaining sessions are still available.',
  ],
  'workout.execution.warning.different_day': [
    'امروز با روز تعیین‌شده برای این جلسه فرق دارد.',
    'Today differs from this session’s scheduled weekday.',
  ],
  'workout.execution.warning.short_interval': [
    'فاصله از تمرین قبلی کمتر از فاصله تعیین‌شده در برنامه است.',
    'Less than the interval set in the program has elapsed since the previous workout.',
  ],
  'workout.execution.warning.different_order': [
    'این جلسه با جلسه پیشنهادی بعدی فرق دارد. نوبت‌های هدف جلسه‌های دیگر تغییر نمی‌کند.',
    'This differs from the next suggested session. Other sessions retain their own targets.',
  ],
  'workout.execution.warning.extra': [
    'نوبت‌های هدف این جلسه تمام شده است. این تمرین اضافه است و پیشرفت برنامه را تغییر نمی‌دهد.',
    'This session’s target occurrences have ended. This is extra training and does not change target progress.',
  ],
  'workout.execution.warning.supervision_unknown': [
    'اطلاعات کافی برای تأیید نظارت مربی وجود ندارد؛ این اجرا به نام مربی ثبت نمی‌شود.',
    'There is insufficient information to verify coach supervision; this execution will not be attributed to the coach.',
  ],
  'workout.execution.warning.supervision_unverified': [
    'در حالت برون‌خط نمی‌توان نظارت فعلی مربی را تأیید کرد. تمرین با اطلاعات ذخیره‌شده ادامه پیدا می‌کند و به معنی تأیید نظارت مربی نیست.',
    'Current coach supervision cannot be verified offline. Training continues with saved information and does not confirm coach supervision.',
  ],
  'workout.execution.warning.personal_self_assigned': [
    'برنامه شخصی؛ طراحی و اجرا با خود شماست.',
    'Personal program, designed and performed by you.',
  ],
  'workout.execution.warning.personal_cancelled': [
    'مربی این برنامه را لغو کرده است. ادامه دادن برنامه قبلی، تمرین شخصی و خارج از نظارت این برنامه است.',
    'The coach cancelled this program. Continuing with the previous program is personal training outside this program’s supervision.',
  ],
  'workout.execution.warning.personal_calendar_end': [
    'دوره نظارت این برنامه تمام شده است. می‌توانید برنامه قبلی را شخصاً ادامه دهید؛ این به معنی ادامه نظارت مربی نیست.',
    'This program’s supervision period has ended. You may continue personally with the previous program; this does not mean the coach is still supervising it.',
  ],
  'workout.execution.warning.personal_target_reached': [
    'نوبت‌های هدف این برنامه تمام شده است. ادامه تمرین، استفاده شخصی از برنامه قبلی است.',
    'This program’s target occurrences have ended. Further training is personal use of the previous program.',
  ],
  'workout.execution.warning.personal_relationship_ended': [
    'همکاری اولیه با مربی پایان یافته است. می‌توانید برنامه قبلی را شخصاً ادامه دهید.',
    'The original coaching relationship has ended. You may continue using the previous program personally.',
  ],
  'workout.execution.warning.personal_coach_deleted': [
    'مربی حساب خود را حذف کرده است. می‌توانید تمرین را شخصاً ادامه دهید.',
    'The coach deleted their account. You can continue training personally.',
  ],
  'workout.execution.warning.personal_athlete_deleted': [
    'ورزشکار حساب خود را حذف کرده است. سابقه همکاری فقط قابل مشاهده است.',
    'The athlete deleted their account. Collaboration history is read-only.',
  ],
  'workout.execution.read_only': [
    'این جلسه در این دستگاه فقط قابل مشاهده است.',
    'This session can only be viewed on this device.',
  ],
  'workout.execution.prepare_group': ['آماده شدن برای این گروه', 'Prepare this group'],
  'workout.execution.prepare_group_hint': [
    'ست‌ها را مرور و وسایل را آماده کنید، سپس گروه را شروع کنید.',
    'Look over the sets, get your equipment ready, then start the group.',
  ],
  'workout.execution.start_group': ['شروع گروه', 'Start group'],
  'workout.execution.up_next': ['بعدی', 'Up next'],
  'workout.execution.minutes': ['{n} دقیقه', '{n} {n:minute|minutes}'],
  'workout.execution.seconds': ['{n} ثانیه', '{n} {n:second|seconds}'],
  'workout.execution.finish_title': ['پایان جلسه', 'Finish session'],
  'workout.execution.rows_summary': [
    '{logged} ردیف ثبت‌شده، {remaining} ردیف ثبت‌نشده',
    '{logged} recorded {logged:row|rows}, {remaining} unrecorded {remaining:row|rows}',
  ],
  'workout.execution.finish_complete': ['ثبت جلسه کامل', 'Finish complete session'],
  'workout.execution.finish_incomplete': ['ثبت جلسه ناقص', 'Finish incomplete session'],
  'workout.execution.incomplete': ['جلسه ناقص', 'Incomplete session'],
  'workout.execution.extra': ['تمرین اضافه', 'Extra training'],
  'workout.execution.back_to_dashboard': ['بازگشت به داشبورد', 'Back to dashboard'],
  'workout.execution.suggested_date': ['تاریخ برنامه‌ریزی‌شده', 'Scheduled date'],
  'workout.execution.actual_start': ['تاریخ شروع تمرین', 'Started'],
  'workout.execution.actual_end': ['تاریخ پایان تمرین', 'Finished'],
  'workout.execution.suggested_end': ['پایان برنامه', 'Program ends'],
  'workout.execution.calendar_hint': [
    'گذشتن تاریخ پایان، مانع انجام جلسه‌های باقی‌مانده نمی‌شود.',
    'Passing the end date does not prevent completing remaining sessions.',
  ],
  'workout.execution.rotation_hint': [
    'برنامه بر اساس تعداد چرخش‌ها تمام می‌شود و تاریخ پایان تقویمی ندارد.',
    'The program ends according to its number of rotations; there is no calendar end date.',
  ],
  'workout.execution.target_count': ['تعداد نوبت‌های هدف: {count}', 'Target occurrences: {count}'],
  'workout.execution.progress_summary': [
    '{ended} از {target} نوبت پایان یافته؛ {complete} کامل، {incomplete} ناقص',
    '{ended} of {target} target {target:occurrence|occurrences} ended; {complete} complete, {incomplete} incomplete',
  ],
  'workout.execution.complete_count': ['{n} جلسه کامل', '{n} complete {n:session|sessions}'],
  'workout.execution.incomplete_count': ['{n} جلسه ناقص', '{n} incomplete {n:session|sessions}'],
  'workout.execution.extra_count': ['{n} تمرین اضافه', '{n} extra {n:session|sessions}'],
  'workout.execution.reached': [
    'نوبت‌های هدف این برنامه تمام شده است.',
    'This program’s target occurrences have ended.',
  ],
  'workout.execution.unlimited': [
    'این برنامه تعداد جلسه مشخصی ندارد.',
    'This program has no set number of sessions.',
  ],
  'workout.guided.plan': ['برنامه', 'Plan'],
  'workout.guided.choose_session': ['جلسه تمرین خود را انتخاب کنید', 'Choose your training session'],
  'workout.guided.session_ready': ['آماده شروع', 'Ready to start'],
  'workout.guided.session_completed': ['اجرای کامل ثبت شده است', 'Completed execution recorded'],
  'workout.guided.coach_hint': [
    'نتایج برای این ورزشکار ثبت می‌شود.',
    'Results are recorded for this athlete.',
  ],
  'workout.guided.step': ['مرحله {n} از {total}', 'Step {n} of {total}'],
  'workout.guided.set_of': ['ست {n} از {total}', 'Set {n} of {total}'],
  'workout.guided.current_row': ['ردیف {n} از {total}', 'Row {n} of {total}'],
  'workout.guided.done': ['انجام شد', 'Done'],
  'workout.guided.skip_rest': ['رد کردن استراحت', 'Skip rest'],
  'workout.guided.paused': [
    'تمرین متوقف شده است. هر وقت آماده بودید، ادامه دهید.',
    'Workout paused. Resume when you are ready.',
  ],
  'workout.guided.position_reset': [
    'مرحله قبلی بازیابی نشد. نتایج ذخیره‌شده حفظ شده‌اند.',
    'Previous position could not be restored. Saved results are preserved.',
  ],
  'workout.guided.history': ['مرحله‌های انجام‌شده', 'Completed steps'],
  'workout.guided.overview': ['نمای کلی جلسه', 'Session overview'],
  'workout.guided.group_title': ['{section} / {n}. {name}', '{section} / {n}. {name}'],
  'workout.guided.round_of': ['دور {n} از {total}', 'Round {n} of {total}'],
  'workout.guided.all_done': [
    'همه مرحله‌ها انجام شد. جلسه را پایان دهید.',
    'All steps are done. Finish your session.',
  ],
  'workout.guided.finished': ['جلسه پایان یافت', 'Session finished'],
  'workout.focus.now': ['حرکت فعلی شما', 'YOUR CURRENT EXERCISE'],
  'workout.focus.coach_note': ['نکته مربی', 'Coach’s cue'],
  'workout.focus.saved': ['مرحله قبلی ذخیره شد', 'Previous step saved'],
  'workout.focus.breathe': [
    'نفسی تازه کنید؛ مرحله بعدی آماده است.',
    'Catch your breath. Your next step is ready.',
  ],
  'workout.focus.remaining': ['باقی‌مانده', 'remaining'],
  'workout.focus.extend': ['۱۰ ثانیه بیشتر', '10 more seconds'],
  'workout.demo.open': ['اجرای آزمایشی جلسه', 'Try session demo'],
  'workout.demo.notice': [
    'اجرای آزمایشی است؛ هیچ نتیجه‌ای ذخیره نمی‌شود.',
    'Demo mode. No workout results are saved.',
  ],
  'workout.demo.restart': ['شروع دوباره اجرای آزمایشی', 'Restart demo'],
  'workout.demo.exit': ['خروج از پیش‌نمایش', 'Exit preview'],
})
