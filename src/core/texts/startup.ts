/*
 * Holds the messages and button labels for a start that does not succeed: a general failure, a
 * second window, full or forbidden storage, a browser that cannot open the stored data, unreadable
 * data and an unsupported browser. The rows end up in the common text table, from which Translate
 * picks one language by its position in the pair.
 */
import { defineTexts } from './define_texts'

/**
 * Each pair is Persian first, English second, because Translate reads index 0 for Persian and
 * index 1 for English. No text here has a placeholder, so its key counts as a TextKey and get
 * needs no values; adding a brace would make it an OpenTextKey and oblige callers to pass them.
 * The wording of startup.failed is repeated in the translate tests and has to change there too.
 */
export const startup = defineTexts({
  'startup.failed': ['تاورا راه‌اندازی نشد', 'Tavora could not start'],
  'startup.reload': ['برای تلاش دوباره این صفحه را بارگیری کنید.', 'Reload this page to try again.'],
  'startup.retry': ['تلاش دوباره', 'Try again'],
  'startup.already_open': ['تاورا در پنجره دیگری باز است', 'Tavora is already open in another window'],
  'startup.already_open_hint': [
    'تاورا هر بار در یک پنجره کار می‌کند. اگر همین‌جا ادامه دهید، آن پنجره متوقف می‌شود.',
    'Tavora works in one window at a time. If you continue here, the other one stops.',
  ],
  'startup.use_here': ['ادامه در همین پنجره', 'Use it here'],
  'startup.no_space': [
    'حافظه دستگاه پر است. کمی فضا خالی کنید و دوباره تلاش کنید. اطلاعات شما محفوظ است.',
    'This device is out of storage. Free some space and try again. Your data is safe.',
  ],
  'startup.browser_failed': [
    'مرورگر فعلاً نمی‌تواند داده‌های تاورا را باز کند. چیزی پاک نشده است. دوباره تلاش کنید؛ اگر کمکی نکرد، مرورگر را ببندید و باز کنید یا گوشی را خاموش و روشن کنید.',
    'The browser cannot open Tavora’s data at the moment. Nothing was deleted. Try again. If that does not help, close the browser and open it again, or restart your phone.',
  ],
  'startup.damaged': [
    'داده‌های تاورا روی این دستگاه خوانده نمی‌شود. اگر تلاش دوباره کمکی نکرد، از نو شروع کنید: دوباره وارد شوید تا پیام‌هایتان برگردند. کلیدهای رمزنگاری شما محفوظ است؛ فقط آنچه هنوز ارسال نشده از دست می‌رود.',
    'What Tavora has stored on this device cannot be read. If trying again does not help, start over: sign in again, and your messages come back. Your encryption keys are safe. Only what was not sent yet is lost.',
  ],
  'startup.start_over': ['شروع از نو', 'Start over'],
  'startup.storage_forbidden': [
    'مرورگر اجازه ذخیره داده به تاورا نمی‌دهد. در تنظیمات مرورگر، داده‌ها و کوکی‌های این سایت را مجاز کنید و دوباره تلاش کنید.',
    'The browser does not let Tavora store anything. Allow data and cookies for this site in the browser’s settings, then try again.',
  ],
  'startup.unsupported': [
    'این مرورگر امکانات لازم را ندارد. تاورا را با نسخه جدید کروم باز کنید.',
    'This browser lacks what Tavora needs. Open Tavora in a recent version of Chrome.',
  ],
})
