import { defineTexts } from '../define_texts'

/** The athlete’s home, today’s workout and training plans. */
export const workoutMember = defineTexts({
  'workout.home.start_title': ['مسیر ورزشی خود را شروع کنید', 'Start your sports journey'],
  'workout.home.choose_role': ['برای شروع، یک نقش انتخاب کنید.', 'Choose a role to get started.'],
  'workout.home.member_title': ['ورزشکار', 'Athlete'],
  'workout.home.member_description': [
    'مربی پیدا کنید، برنامه تمرینی بگیرید و پیشرفتتان را دنبال کنید.',
    'Find a coach, get a training plan and follow your progress.',
  ],
  'workout.home.load_workspaces_failed': [
    'فعالیت‌های ورزشی دریافت نشد.',
    'Could not load sports memberships.',
  ],
  'workout.member.dashboard': ['داشبورد ورزشکار', 'Athlete dashboard'],
  'workout.member.personal_tools': ['تمرین و ابزارهای شخصی', 'Training and personal tools'],
  'workout.member.today': ['تمرین امروز', 'Today’s workout'],
  'workout.member.open_today_session': ['باز کردن جلسه امروز', 'Open today’s session'],
  'workout.member.other_today_sessions': ['همه جلسه‌های امروز', 'All of today’s sessions'],
  'workout.member.today_empty': [
    'برای امروز جلسه‌ای برنامه‌ریزی نشده است',
    'No sessions are scheduled for today',
  ],
  'workout.member.today_empty_hint': [
    'اگر زمان‌بندی برنامه شما انعطاف‌پذیر است، از «برنامه‌های تمرینی» یک جلسه انتخاب کنید.',
    'If your plan has a flexible schedule, choose a session from Training plans.',
  ],
  'workout.member.today_unknown': [
    'جلسه‌های امروز هنوز دریافت نشده‌اند. می‌توانید از «برنامه‌های تمرینی» یک جلسه انتخاب کنید.',
    'Today’s sessions have not been received yet. You can choose a session from Training plans.',
  ],
  'workout.member.assignments': ['برنامه‌های تمرینی', 'Training plans'],
  'workout.member.active': ['جاری', 'Current'],
  'workout.member.history': ['سابقه', 'History'],
  'workout.member.archived': ['بایگانی', 'Archive'],
  'workout.member.no_assignments': ['هنوز برنامه تمرینی ندارید', 'You do not have a training plan yet'],
  'workout.member.no_assignments_hint': [
    'برنامه‌هایی که {mentorRole} به شما تخصیص دهد، اینجا نمایش داده می‌شوند.',
    'Plans assigned by your {mentorRole} will appear here.',
  ],
  'workout.member.history_empty': ['هنوز سابقه تخصیصی وجود ندارد.', 'No assignment history yet.'],
  'workout.member.archive_empty': [
    'برنامه تمرینی بایگانی‌شده‌ای ندارید.',
    'You have no archived training plans.',
  ],
  'workout.member.load_failed': ['برنامه‌های تمرینی دریافت نشد', 'Could not load training plans'],
  'workout.member.connection_retry': [
    'اتصال اینترنت را بررسی و دوباره تلاش کنید.',
    'Check your connection and try again.',
  ],
  'workout.member.coach_hint': [
    'برای دریافت راهنمایی و برنامه‌ای متناسب با هدفتان، با {mentorRole} خود هماهنگ شوید.',
    'Coordinate your training plan with your coach to track your progress.',
  ],
  'workout.member.encouragement': [
    'هر قدم شما را به هدفتان نزدیک‌تر می‌کند، {memberRole} عزیز.',
    'Keep going; progress comes from consistency',
  ],
})
