import { defineTexts } from '../define_texts'

/** Strength records, and texts that they share with the list of measurements. */
export const workoutRecords = defineTexts({
  'workout.records.choose_athlete': [
    'برای دیدن سابقه و ثبت مورد جدید، ورزشکار را انتخاب کنید.',
    'Choose an athlete to view and add records.',
  ],
  'workout.records.strength_hint': [
    '1RM سنگین‌ترین وزنه‌ای است که با اجرای درست فقط یک بار جابه‌جا می‌شود. وزنه‌هایی که به‌صورت درصد 1RM تعیین شده‌اند، از روی آن محاسبه می‌شوند.',
    '1RM is the heaviest weight that can be lifted once with good form. Loads given as a percentage of 1RM are calculated from it.',
  ],
  'workout.records.measurements_hint': [
    'برای مقایسه درست، هر بار در شرایط یکسان اندازه بگیرید.',
    'Measure under the same conditions each time so that the results can be compared.',
  ],
  'workout.records.history': ['سابقه', 'History'],
  'workout.records.no_measurements': ['هنوز سایزگیری ثبت نشده است.', 'No measurements recorded yet.'],
  'workout.records.invalid_measurement': [
    'مقداری در بازه مجاز وارد کنید.',
    'Enter a value within the supported range.',
  ],
  'workout.records.measurement_required': [
    'حداقل یک اندازه بزرگ‌تر از صفر وارد کنید.',
    'Enter at least one measurement greater than zero.',
  ],
  'workout.records.saving': ['در حال ذخیره…', 'Saving…'],
  'workout.one_rep_max.title': ['رکوردهای قدرتی و 1RM', 'Strength records and 1RM'],
  'workout.one_rep_max.add': ['ثبت رکورد', 'Add record'],
  'workout.one_rep_max.kilograms': ['وزنه (کیلوگرم)', 'Weight (kg)'],
  'workout.one_rep_max.latest': ['آخرین 1RM', 'Latest 1RM'],
  'workout.one_rep_max.no_record': ['هنوز رکوردی ثبت نشده است', 'No record yet'],
  'workout.one_rep_max.empty': ['حرکتی برای نمایش وجود ندارد', 'No movements to show'],
  'workout.one_rep_max.member_empty': [
    'هنوز حرکتی برای رکوردهای قدرتی شما وجود ندارد.',
    'No movements are available for your strength records yet.',
  ],
  'workout.one_rep_max.empty_history': ['سابقه‌ای برای این حرکت وجود ندارد', 'No history for this movement'],
  'workout.one_rep_max.load_failed': ['رکوردهای قدرتی دریافت نشد', 'Could not load strength records'],
  'workout.one_rep_max.save_failed': ['مقدار ذخیره نشد؛ دوباره تلاش کنید', 'Could not save the value'],
  'workout.one_rep_max.invalid': [
    'وزنه باید بیشتر از صفر و حداکثر ۱٬۰۰۰ کیلوگرم باشد',
    'Weight must be above zero and at most 1,000 kg',
  ],
  'workout.one_rep_max.source_athlete': ['ثبت‌شده توسط ورزشکار', 'Entered by the athlete'],
  'workout.one_rep_max.source_coach': ['ثبت‌شده توسط مربی', 'Entered by the coach'],
})
