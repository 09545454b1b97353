import { defineTexts } from '../define_texts'

/** The learning examples and the programs in them. */
export const workoutSamples = defineTexts({
  'workout.samples.title': ['نمونه‌های آموزشی', 'Learning examples'],
  'workout.samples.intro': [
    'نمونه‌های کوتاهی از دورهای گروه، ست‌های مستقل و ردیف‌های متصل را ببینید. این نمونه‌ها فقط برای مشاهده‌اند و در حساب شما ذخیره نمی‌شوند.',
    'Explore short examples of group rounds, independent sets and connected rows. These examples are view-only and are not saved to your account.',
  ],
  'workout.samples.badge': ['نمونه آموزشی', 'Learning example'],
  'workout.samples.view': ['مشاهده نمونه', 'View example'],
  'workout.samples.session': ['جلسه نمونه', 'Example session'],
  'workout.samples.section': ['تمرین اصلی', 'Main training'],
  'workout.samples.independent.title': ['ست‌های مستقل و وزنه هرمی', 'Independent sets and pyramid loading'],
  'workout.samples.independent.goal': [
    'مقایسه تغییر وزنه بین ست‌ها با اتصال ردیف‌ها',
    'Compare changing weights across sets with connecting rows',
  ],
  'workout.samples.independent.summary': [
    'دو گروه برای مقایسه · ۳ ست مستقل برای هر حرکت',
    'Two comparison groups · 3 independent sets per exercise',
  ],
  'workout.samples.independent.explanation': [
    'گروه اول سه ست مستقل با وزنه و تکرار یکسان دارد. در گروه دوم، طی سه ست مستقل وزنه بیشتر و تکرار کمتر می‌شود. هر گروه یک دور دارد: در مجموع ۶ ست و ۶ ردیف تعریف شده است.',
    'The first group has three independent sets with identical weight and reps. In the second, weight increases and reps decrease across three independent sets. Each group has one round: 6 defined sets and 6 rows in total.',
  ],
  'workout.samples.superset.title': ['سوپرست', 'Superset'],
  'workout.samples.superset.goal': ['اجرای دو حرکت در یک ست', 'Perform two movements in one set'],
  'workout.samples.superset.summary': [
    '۱ ست با ۲ حرکت و ۲ ردیف در هر دور · ۳ دور',
    '1 set with 2 movements and 2 rows per round · 3 rounds',
  ],
  'workout.samples.superset.explanation': [
    'در هر دور، شنا سوئدی و سپس زیربغل دمبل به‌صورت دو ردیف از یک ست اجرا می‌شوند. بین دورها ۱ دقیقه استراحت کنید. حاصل سه دور، ۳ ست و ۶ ردیف اجراشده است.',
    'Each round runs push-ups then dumbbell rows as two rows in one set. Rest for 1 minute between rounds. Three rounds produce 3 sets and 6 performed rows.',
  ],
  'workout.samples.triset.title': ['تری‌ست', 'Tri-set'],
  'workout.samples.triset.goal': ['اجرای سه حرکت در یک ست', 'Perform three movements in one set'],
  'workout.samples.triset.summary': [
    '۱ ست با ۳ حرکت و ۳ ردیف در هر دور · ۳ دور',
    '1 set with 3 movements and 3 rows per round · 3 rounds',
  ],
  'workout.samples.triset.explanation': [
    'هر دور یک ست با ردیف‌های اسکات، لانج و ساق پا دارد. بین دورها ۱ دقیقه استراحت کنید. حاصل سه دور، ۳ ست و ۹ ردیف اجراشده است.',
    'Each round contains one set with squat, lunge and calf-raise rows. Rest for 1 minute between rounds. Three rounds produce 3 sets and 9 performed rows.',
  ],
  'workout.samples.drop.title': ['دراپ‌ست', 'Drop Set'],
  'workout.samples.drop.goal': [
    'شناخت ستی که از چند ردیف متصل ساخته شده است',
    'Recognise one set made of multiple connected rows',
  ],
  'workout.samples.drop.summary': [
    '۱ حرکت · ۱ ست با ۳ ردیف متصل · وزنه کاهشی',
    '1 exercise · 1 set with 3 connected rows · decreasing weight',
  ],
  'workout.samples.drop.explanation': [
    'این سه ردیف یک ست می‌سازند: ۱۰ تکرار با ۲۰ کیلوگرم، ۸ تکرار با ۱۵ کیلوگرم و ۶ تکرار با ۱۰ کیلوگرم. بین ردیف‌ها مکثی نیست و استراحت بعد از ردیف آخر ۱:۳۰ دقیقه است. تعداد ست‌ها را اتصال ردیف‌ها تعیین می‌کند. کاهش وزنه‌ها را مربی تنظیم کرده است.',
    'These three rows form one set: 10 reps at 20 kg, 8 at 15 kg and 6 at 10 kg. Pauses between rows are zero; rest after the final row is 1:30. The connection defines the set count. The coach has configured the decreasing weights.',
  ],
  'workout.samples.rest_pause.title': ['رست‌پاز', 'Rest-Pause'],
  'workout.samples.rest_pause.goal': [
    'تفاوت مکث‌های داخل ست با استراحت بعد از ست',
    'Separate pauses within a set from rest after the set',
  ],
  'workout.samples.rest_pause.summary': [
    '۱ حرکت · ۱ ست با ۳ ردیف متصل · مکث‌های کوتاه',
    '1 exercise · 1 set with 3 connected rows · short pauses',
  ],
  'workout.samples.rest_pause.explanation': [
    'هر سه ردیف متعلق به یک ست‌اند و وزنه یکسانی دارند. بعد از ردیف‌های اول و دوم ۱۵ ثانیه مکث و بعد از ردیف آخر ۱:۳۰ دقیقه استراحت هست. مربی مکث بین ردیف‌ها و استراحت بعد از ست را جداگانه تنظیم می‌کند.',
    'All three rows belong to one set and use the same weight. There is a 15-second pause after the first and second rows, then 1:30 rest after the final row. Pauses between rows and rest after a set are configured separately by the coach.',
  ],
  'workout.samples.mixed.title': ['تمرین ترکیبی زمان و مسافت', 'Mixed time and distance training'],
  'workout.samples.mixed.goal': [
    'ساخت تمرین با هدف‌های زمانی و مسافتی',
    'Build training with time and distance goals',
  ],
  'workout.samples.mixed.summary': [
    '۳۰ ثانیه طناب‌زنی · ۲۰۰ متر دویدن · ۲ دور',
    '30 seconds of jump rope · 200 metres of running · 2 rounds',
  ],
  'workout.samples.mixed.explanation': [
    'هر دور یک ست دارد: ۳۰ ثانیه طناب‌زنی، ۱۵ ثانیه مکث و سپس ۲۰۰ متر دویدن. بین دورها ۱ دقیقه استراحت کنید.',
    'Each round contains one set: 30 seconds of jump rope, a 15-second pause, then 200 metres of running. Rest for 1 minute between rounds.',
  ],
  'workout.samples.group.straight': ['مقایسه ست‌های یکسان', 'Equal-set comparison'],
  'workout.samples.group.pyramid': ['مقایسه هرمی', 'Pyramid comparison'],
  'workout.samples.group.pair': ['گروه دوحرکتی', 'Two-exercise group'],
  'workout.samples.group.triple': ['گروه سه‌حرکتی', 'Three-exercise group'],
  'workout.samples.group.arms': ['تمرین بازو', 'Arm training'],
  'workout.samples.group.shoulders': ['تمرین سرشانه', 'Shoulder training'],
  'workout.samples.group.conditioning': ['آمادگی جسمانی', 'Conditioning'],
  'workout.samples.movement.squat': ['اسکات', 'Squat'],
  'workout.samples.movement.pushup': ['شنا سوئدی', 'Push-up'],
  'workout.samples.movement.row': ['زیربغل دمبل', 'Dumbbell row'],
  'workout.samples.movement.lunge': ['لانج', 'Lunge'],
  'workout.samples.movement.calf': ['ساق پا ایستاده', 'Standing calf raise'],
  'workout.samples.movement.curl': ['جلوبازو دمبل', 'Dumbbell curl'],
  'workout.samples.movement.press': ['پرس سرشانه دمبل', 'Dumbbell shoulder press'],
  'workout.samples.movement.rope': ['طناب‌زنی', 'Jump rope'],
  'workout.samples.movement.run': ['دویدن', 'Running'],
})
