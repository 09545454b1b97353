import { defineTexts } from '../define_texts'

/** Media of movements and measurements: downloads, uploads and their phases. */
export const workoutMedia = defineTexts({
  'workout.media.title': ['آموزش حرکت‌ها', 'Movement tutorials'],
  'workout.media.session_ready': ['یک جلسه برای استفاده برون‌خط آماده است', 'An offline session is prepared'],
  'workout.media.download_all': ['دریافت همه رسانه‌ها', 'Download all media'],
  'workout.media.download_failed': [
    'دریافت فایل کامل نشد. اتصال اینترنت و فضای خالی دستگاه را بررسی کنید.',
    'Download did not finish. Check your connection and available storage.',
  ],
  'workout.media.concurrent_limit': [
    'هم‌زمان فقط دو فایل دریافت می‌شود؛ صبر کنید یا یکی را متوقف کنید.',
    'Two downloads can run at once. Wait or pause one first.',
  ],
  'workout.media.paused': ['انتقال متوقف شد', 'Transfer paused'],
  'workout.media.upload_pending': [
    'ابتدا انتقال قبلی را ادامه دهید یا از آن صرف‌نظر کنید.',
    'Resume or discard the previous transfer first.',
  ],
  'workout.media.upload_failed': [
    'انتقال انجام نشد؛ می‌توانید دوباره تلاش کنید.',
    'Transfer failed. You can try again.',
  ],
  'workout.media.preparation_timeout': [
    'آماده‌سازی فایل بیش از حد طول کشید؛ دوباره تلاش کنید.',
    'File preparation took too long. Try again.',
  ],
  'workout.media.phase.preparing': ['در حال آماده‌سازی', 'Preparing'],
  'workout.media.phase.processing': ['در حال پردازش', 'Processing'],
  'workout.media.phase.uploading': ['در حال بارگذاری', 'Uploading'],
  'workout.media.phase.attaching': ['در حال پیوست کردن', 'Attaching'],
  'workout.media.phase.paused': ['متوقف‌شده', 'Paused'],
  'workout.media.phase.failed': ['ناموفق', 'Failed'],
})
