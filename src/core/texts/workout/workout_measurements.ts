import { defineTexts } from '../define_texts'

/** Body measurements, how to take them, and their progress. */
export const workoutMeasurements = defineTexts({
  'workout.measurements.title': ['سایزگیری', 'Body measurements'],
  'workout.measurements.add': ['ثبت سایزگیری', 'Add measurements'],
  'workout.measurements.save': ['ذخیره سایزگیری', 'Save measurements'],
  'workout.measurements.athlete': ['ورزشکار', 'Athlete'],
  'workout.measurements.date': ['تاریخ سایزگیری', 'Measurement date'],
  'workout.measurements.optional_hint': [
    'لازم نیست همه اندازه‌ها را پر کنید؛ برای ذخیره، حداقل یکی را وارد کنید. صفر به معنی ثبت‌نشده است.',
    'You do not need to fill in every measurement. Enter at least one to save. Zero is treated as not recorded.',
  ],
  'workout.measurements.date_exists': [
    'برای این تاریخ قبلاً سایزگیری ثبت شده است.',
    'A body measurement already exists for this date.',
  ],
  'workout.measurements.save_failed': [
    'سایزگیری ذخیره نشد؛ دوباره تلاش کنید.',
    'Could not save this measurement.',
  ],
  'workout.measurements.load_failed': ['سابقه سایزگیری دریافت نشد.', 'Could not load measurement history.'],
  'workout.measurements.delete': ['حذف سایزگیری', 'Delete measurement'],
  'workout.measurements.delete_confirm': [
    'همه مقادیر سایزگیری و پیوست‌های ثبت‌شده در {date} حذف شوند؟ این کار برگشت‌پذیر نیست.',
    'Delete all measurements and attachments recorded on {date}? This cannot be undone.',
  ],
  'workout.measurements.delete_failed': [
    'سایزگیری حذف نشد؛ دوباره تلاش کنید.',
    'Could not delete the measurement. Please try again.',
  ],
  'workout.measurements.weightKg': ['وزن', 'Weight'],
  'workout.measurements.heightCm': ['قد', 'Height'],
  'workout.measurements.neckCm': ['دور گردن', 'Neck'],
  'workout.measurements.shoulderCm': ['دور شانه', 'Shoulders'],
  'workout.measurements.chestCm': ['دور سینه', 'Chest'],
  'workout.measurements.waistCm': ['دور کمر', 'Waist'],
  'workout.measurements.hipCm': ['دور باسن', 'Hips'],
  'workout.measurements.thighCm': ['دور ران', 'Thigh'],
  'workout.measurements.calfCm': ['دور ساق پا', 'Calf'],
  'workout.measurements.upperArmCm': ['دور بازو', 'Upper arm'],
  'workout.measurements.forearmCm': ['دور ساعد', 'Forearm'],
  'workout.measurements.bodyFatPercentage': ['چربی بدن', 'Body fat'],
  'workout.measurements.bmi': ['شاخص توده بدنی (BMI)', 'Body mass index (BMI)'],
  'workout.measurements.label_with_unit': ['{label} ({unit})', '{label} ({unit})'],
  'workout.measurements.kg': ['کیلوگرم', 'kg'],
  'workout.measurements.cm': ['سانتی‌متر', 'cm'],
  'workout.measurements.percent': ['درصد', '%'],
  'workout.measurements.guide_title': ['راهنمای سایزگیری', 'How to measure'],
  'workout.measurements.guide_general': [
    'هر بار در ساعت مشابهی از روز اندازه بگیرید؛ بهترین زمان صبح، پیش از غذا و تمرین است. متر نواری را روی پوست، صاف و بدون فشار دور بدن بگذارید و عضله را منقبض نکنید. هر نقطه را دو بار اندازه بگیرید و میانگین را ثبت کنید؛ اگر اختلاف بیشتر از ۱ سانتی‌متر بود، دوباره اندازه بگیرید. برای دست و پا همیشه یک سمت را اندازه بگیرید.',
    'Measure at the same time of day, ideally in the morning before eating or training. Wrap a soft tape around bare skin, level and snug but not tight, and keep the muscles relaxed. Measure each point twice and record the average; if the results differ by more than 1 cm, measure again. For arms and legs, always use the same side.',
  ],
  'workout.measurements.guide.weightKg': [
    'ترازو را روی سطح سفت و صاف بگذارید. صبح، پس از رفتن به دستشویی و پیش از خوردن و نوشیدن، بدون کفش و با لباس سبک روی آن بایستید. همیشه از همان ترازو استفاده کنید.',
    'Place the scale on a hard, level floor. Weigh in the morning, after using the toilet and before eating or drinking, without shoes and in light clothing. Always use the same scale.',
  ],
  'workout.measurements.guide.heightCm': [
    'بدون کفش پشت به دیوار بایستید، طوری که پاشنه‌ها، باسن و کتف‌ها به دیوار بچسبند. به روبه‌رو نگاه کنید، نفس عمیقی بکشید و نگه دارید. جسم تختی مانند کتاب را عمود بر دیوار روی سر بگذارید و فاصله زیر آن تا زمین را اندازه بگیرید.',
    'Stand barefoot with your back to a wall, with heels, buttocks and shoulder blades touching it. Look straight ahead, take a deep breath and hold it. Rest a flat object such as a book on the head, square to the wall, and measure from its underside to the floor.',
  ],
  'workout.measurements.guide.neckCm': [
    'صاف بایستید، به روبه‌رو نگاه کنید و شانه‌ها را رها کنید. متر را درست زیر برآمدگی گلو (سیب آدم) و عمود بر گردن بگذارید.',
    'Stand upright, look straight ahead and relax the shoulders. Place the tape just below the Adam’s apple, at a right angle to the neck.',
  ],
  'workout.measurements.guide.shoulderCm': [
    'دست‌ها را کنار بدن رها کنید. متر را دور پهن‌ترین قسمت شانه‌ها، روی برجسته‌ترین نقطه عضله‌های سرشانه، بگذارید و از کسی بخواهید صاف بودن آن را در پشت بررسی کند.',
    'Let the arms hang at your sides. Pass the tape around the widest part of the shoulders, over the fullest point of the deltoid muscles, and ask someone to check that it is level at the back.',
  ],
  'workout.measurements.guide.chestCm': [
    'متر را از زیر بغل‌ها رد کنید و در پرترین قسمت سینه، هم‌سطح در جلو و پشت، نگه دارید. دست‌ها را پایین بیاورید و عدد را در پایان یک بازدم عادی بخوانید.',
    'Pass the tape under the armpits and around the fullest part of the chest, level at the front and back. Lower the arms and read the tape at the end of a normal breath out.',
  ],
  'workout.measurements.guide.waistCm': [
    'پاها را کنار هم بگذارید و شکم را رها کنید. متر را وسط فاصله پایین‌ترین دنده و بالای استخوان لگن بگذارید و عدد را در پایان یک بازدم عادی بخوانید. شکم را تو ندهید.',
    'Stand with feet together and the abdomen relaxed. Place the tape midway between the lowest rib and the top of the hip bone, and read it at the end of a normal breath out. Do not pull the belly in.',
  ],
  'workout.measurements.guide.hipCm': [
    'پاها را کنار هم بگذارید و وزن را روی هر دو پا تقسیم کنید. متر را دور پهن‌ترین قسمت باسن، موازی زمین، بگذارید.',
    'Stand with feet together and your weight on both feet. Pass the tape around the widest part of the buttocks, parallel to the floor.',
  ],
  'workout.measurements.guide.thighCm': [
    'پاها را کمی باز کنید و عضله ران را رها کنید. متر را وسط فاصله چین کشاله ران و بالای کشکک زانو، دور ران بگذارید.',
    'Stand with feet slightly apart and the thigh relaxed. Place the tape around the thigh, midway between the crease of the groin and the top of the kneecap.',
  ],
  'workout.measurements.guide.calfCm': [
    'بایستید و وزن را روی هر دو پا تقسیم کنید. متر را روی ساق بالا و پایین ببرید و بزرگ‌ترین دور را ثبت کنید.',
    'Stand with your weight on both feet. Move the tape up and down the calf and record the largest circumference.',
  ],
  'workout.measurements.guide.upperArmCm': [
    'دست را کنار بدن رها کنید و عضله را منقبض نکنید. متر را وسط فاصله نوک استخوان شانه و نوک آرنج، دور بازو بگذارید.',
    'Let the arm hang at your side without flexing it. Place the tape around the arm, midway between the bony tip of the shoulder and the tip of the elbow.',
  ],
  'workout.measurements.guide.forearmCm': [
    'دست را رها کنید، کف دست رو به جلو و انگشت‌ها باز. متر را دور پهن‌ترین قسمت ساعد، کمی پایین‌تر از آرنج، بگذارید.',
    'Let the arm hang with the palm facing forward and the fingers open. Place the tape around the widest part of the forearm, a little below the elbow.',
  ],
  'workout.measurements.guide.bodyFatPercentage': [
    'عددی را وارد کنید که ترازوی ترکیب بدن یا کالیپر نشان می‌دهد. این عدد تخمینی است و نتیجه روش‌های مختلف با هم قابل مقایسه نیست؛ هر بار از همان دستگاه و در شرایط یکسان استفاده کنید، صبح و پیش از غذا و تمرین.',
    'Enter the result of a body composition scale or skinfold calipers. It is an estimate, and results of different methods cannot be compared. Use the same device under the same conditions each time, in the morning before eating or training.',
  ],
  'workout.measurements.guide_sources': [
    'منابع: راهنمای STEPS سازمان جهانی بهداشت (کمر و باسن) و راهنمای تن‌سنجی NHANES (قد، بازو و ران). نقاط دیگر طبق روش رایج اندازه‌گیری می‌شوند.',
    'Sources: the WHO STEPS manual (waist and hips) and the NHANES anthropometry manual (height, upper arm and thigh). The other points follow common practice.',
  ],
  'workout.measurements.media.attachment_count': ['رسانه: {n}', 'Media: {n}'],
  'workout.measurements.media.attachments_empty': [
    'هنوز عکس یا ویدیویی برای این سایزگیری اضافه نشده است.',
    'No photos or videos for this measurement yet.',
  ],
  'workout.measurements.media.add_attachment': ['افزودن عکس یا ویدیو', 'Add photo or video'],
  'workout.measurements.media.add_image': ['افزودن عکس', 'Add photo'],
  'workout.measurements.media.add_video': ['افزودن ویدیو', 'Add video'],
  'workout.measurements.media.attachment_size_hint': [
    'حداکثر حجم هر فایل پس از پردازش: ۱۰۰ مگابایت.',
    'Maximum size per file after processing: 100 MB.',
  ],
  'workout.measurements.media.delete_attachment_title': [
    'حذف پیوست سایزگیری',
    'Delete measurement attachment',
  ],
  'workout.measurements.media.delete_attachment_body': [
    'این فایل از سایزگیری حذف شود؟',
    'Remove this file from the measurement record?',
  ],
  'workout.measurements.media.offline': [
    'برای بررسی دسترسی به رسانه، به اینترنت وصل شوید.',
    'Connect to the internet to verify media access.',
  ],
  'workout.measurements.media.failed': ['رسانه‌های سایزگیری دریافت نشد.', 'Could not load measurement media.'],
  'workout.measurements.media.more': ['نمایش بیشتر', 'Load more'],
  'workout.measurements.media.retry': ['تلاش دوباره', 'Try again'],
  'workout.measurements.media.record_missing': [
    'این سایزگیری حذف شده است؛ فایلی اضافه نشد.',
    'This measurement was deleted. No files were added.',
  ],
  'workout.progress.title': ['نمودار پیشرفت', 'Progress chart'],
  'workout.progress.metric': ['اندازه', 'Measurement'],
  'workout.progress.months3': ['۳ ماه گذشته', 'Last 3 months'],
  'workout.progress.months6': ['۶ ماه گذشته', 'Last 6 months'],
  'workout.progress.year': ['یک سال گذشته', 'Last year'],
  'workout.progress.custom': ['بازه دلخواه', 'Custom range'],
  'workout.progress.from': ['تاریخ شروع', 'Start date'],
  'workout.progress.to': ['تاریخ پایان', 'End date'],
  'workout.progress.invalid_range': [
    'تاریخ شروع نباید بعد از تاریخ پایان باشد و هیچ‌کدام نباید در آینده باشد.',
    'Start must be on or before end; dates cannot be in the future.',
  ],
  'workout.progress.load_failed': ['نمودار پیشرفت دریافت نشد', 'Could not load progress'],
  'workout.progress.empty': ['در این بازه اندازه‌ای ثبت نشده است', 'No measurements in this period'],
  'workout.progress.empty_hint': [
    'بازه یا اندازه دیگری انتخاب کنید.',
    'Choose another period or measurement.',
  ],
  'workout.progress.aggregation': [
    'برای این بازه، آخرین ثبت هر {n} روز نمایش داده می‌شود.',
    'Showing the last measurement in each {n}-day interval.',
  ],
  'workout.progress.first': ['اولین', 'First'],
  'workout.progress.last': ['آخرین', 'Last'],
  'workout.progress.change': ['تغییر', 'Change'],
  'workout.progress.percent': ['درصد تغییر', 'Change (%)'],
  'workout.progress.single_point': [
    'برای دیدن تغییر، حداقل دو سایزگیری در این بازه لازم است.',
    'At least two measurements in this period are needed to show a change.',
  ],
  'workout.progress.previous': ['نقطه قبلی', 'Previous point'],
  'workout.progress.next': ['نقطه بعدی', 'Next point'],
})
