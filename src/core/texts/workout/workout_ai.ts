import { defineTexts } from '../define_texts'

/** Creating a program with an assistant: the request that the coach copies and the answer pasted back. */
export const workoutAi = defineTexts({
  'workout.ai.title': ['ساخت با هوش مصنوعی', 'Create with AI'],
  'workout.ai.guide': [
    'زمان‌بندی را در فرم اصلی انتخاب کنید. اینجا درخواستتان را بنویسید و حرکت‌ها را انتخاب کنید، سپس راهنما را کپی کنید و به دستیار هوش مصنوعی بدهید. پاسخ آن را پایین همین صفحه جای‌گذاری کنید تا برنامه برای بازبینی آماده شود.',
    'Choose the schedule in the main form. Describe your request and select movements here, then copy the guide to your AI assistant. Paste its response below to prepare the program for review.',
  ],
  'workout.ai.request_step': ['۱. درخواست و حرکت‌ها', '1. Request and movements'],
  'workout.ai.brief': [
    'درخواست مربی: هدف، سطح، تجهیزات و محدودیت‌ها',
    'Coach request: goal, level, equipment and constraints',
  ],
  'workout.ai.brief_too_long': [
    'درخواست مربی نباید بیشتر از ۴٬۰۰۰ نویسه باشد.',
    'Coach request must not exceed 4,000 characters.',
  ],
  'workout.ai.add_movement': ['انتخاب حرکت‌ها ({count})', 'Select movements ({count})'],
  'workout.ai.no_selection': [
    'حرکت‌های مجاز را از کتابخانه خود انتخاب کنید؛ می‌توانید چند حرکت یا کل یک صفحه را انتخاب کنید.',
    'Choose allowed movements from your library. Select multiple movements or an entire page.',
  ],
  'workout.ai.select_page': ['انتخاب این صفحه', 'Select this page'],
  'workout.ai.clear_page': ['لغو انتخاب این صفحه', 'Clear this page'],
  'workout.ai.confirm_selection': [
    'تأیید {count} حرکت انتخاب‌شده',
    'Confirm {count} selected {count:movement|movements}',
  ],
  'workout.ai.other_category': ['سایر حرکت‌ها', 'Other movements'],
  'workout.ai.copy_prompt': ['کپی راهنمای هوش مصنوعی', 'Copy AI prompt'],
  'workout.ai.copied': ['راهنما کپی شد.', 'Prompt copied.'],
  'workout.ai.output_step': ['۲. خروجی هوش مصنوعی', '2. AI output'],
  'workout.ai.json': ['خروجی هوش مصنوعی را اینجا جای‌گذاری کنید', 'Paste the AI output here'],
  'workout.ai.validate': ['بررسی خروجی', 'Check output'],
  'workout.ai.working': ['در حال انجام', 'Working'],
  'workout.ai.valid': [
    'خروجی آماده است. برای بازبینی برنامه، آن را تأیید کنید.',
    'Your output is ready. Confirm to review the program.',
  ],
  'workout.ai.apply': ['تأیید و بازبینی برنامه', 'Confirm and review program'],
  'workout.ai.failure': ['عملیات انجام نشد؛ دوباره تلاش کنید.', 'Operation failed. Please retry.'],
  'workout.ai.output_invalid': [
    'این خروجی هنوز قابل استفاده نیست. گزارش اصلاح را کپی کنید و از دستیار هوش مصنوعی بخواهید خروجی را درست کند.',
    'This output cannot be used yet. Copy the correction report and ask your AI assistant to fix the output.',
  ],
  'workout.ai.copy_errors': ['کپی گزارش اصلاح برای هوش مصنوعی', 'Copy correction report for AI'],
  'workout.ai.errors_copied': [
    'گزارش اصلاح کپی شد؛ آن را برای دستیار هوش مصنوعی بفرستید.',
    'Correction report copied. Send it to your AI assistant.',
  ],
  'workout.ai.errors_limit': [
    'خطاهای ورودی (حداکثر ۱۰۰ خطا در هر بررسی):',
    'Input errors (up to 100 per validation):',
  ],
  'workout.ai.replace_title': ['پیش‌نویس جایگزین شود؟', 'Replace draft?'],
  'workout.ai.replace_body': [
    'خروجی بررسی‌شده جای نام، توضیحات و جلسه‌های فعلی را می‌گیرد.',
    'The validated output will replace the current name, description and sessions.',
  ],
  'workout.ai.replace': ['جایگزین کردن', 'Replace'],
  'workout.ai.error.input': [
    'درخواستی تا ۴٬۰۰۰ نویسه، حداقل یک حرکت و یک زمان‌بندی معتبر وارد کنید.',
    'Provide a request up to 4,000 characters, at least one movement and a valid schedule.',
  ],
  'workout.ai.error.size': ['حجم ورودی نباید بیشتر از ۲ مگابایت باشد.', 'Input must not exceed 2 MiB.'],
  'workout.ai.error.depth': ['تودرتویی JSON نباید بیشتر از ۳۲ سطح باشد.', 'JSON nesting must not exceed 32.'],
  'workout.ai.error.budget': [
    'حجم برنامه، تعداد اجزا یا تعداد ردیف‌های اجرایی آن بیش از حد مجاز است؛ برنامه را کوچک‌تر کنید.',
    'Program exceeds the allowed size, component count or performed-row budget. Reduce its size.',
  ],
  'workout.ai.error.json': [
    'یک شیء JSON معتبر یا یک بلوک کد JSON وارد کنید.',
    'Enter one valid JSON object or a single fenced JSON block.',
  ],
  'workout.ai.error.version': [
    'مقدار schemaVersion باید عدد صحیح 1 باشد.',
    'schemaVersion must be integer 1.',
  ],
  'workout.ai.error.schedule': [
    'زمان‌بندی باید معتبر و مطابق انتخاب مربی باشد.',
    'Schedule settings must be valid and match the coach selection.',
  ],
  'workout.ai.error.object': ['یک شیء JSON لازم است.', 'A JSON object is required.'],
  'workout.ai.error.unknown': [
    'این فیلد در قرارداد مجاز نیست.',
    'This field is not allowed in the contract.',
  ],
  'workout.ai.error.required': [
    'این فیلد لازم است؛ برای مقدارهای اختیاری null بگذارید.',
    'Field is required; use null for optional values.',
  ],
  'workout.ai.error.children': ['آرایه باید ۱ تا ۱۰۰ عضو داشته باشد.', 'Array must contain 1 to 100 items.'],
  'workout.ai.error.text': [
    'نوع، طول یا خالی بودن متن با قرارداد مطابقت ندارد.',
    'Text type, length or empty value does not match the contract.',
  ],
  'workout.ai.error.integer': [
    'یک عدد صحیح در بازه مجاز این فیلد لازم است.',
    'An integer within this field’s allowed range is required.',
  ],
  'workout.ai.error.number': [
    'یک عدد متناهی در بازه مجاز این فیلد لازم است.',
    'A finite number within this field’s allowed range is required.',
  ],
  'workout.ai.error.movement': [
    'شناسه حرکت باید در فهرست انتخابی مربی باشد.',
    'Movement ID must belong to the coach’s selected list.',
  ],
  'workout.ai.error.enum': [
    'این مقدار جزو نوع‌های مجاز قرارداد نیست.',
    'Value is not one of the contract’s allowed types.',
  ],
  'workout.ai.error.target': [
    'فیلدهای هدف با نوع هدف مطابقت ندارند.',
    'Target fields do not match the target type.',
  ],
  'workout.ai.error.percentage': [
    'درصد وزنه باید بین ۰٫۰۰۱ و ۱۰۰ باشد.',
    'Load percentage must be between 0.001 and 100.',
  ],
  'workout.ai.error.stages': [
    'هر جلسه، با احتساب دورها، نباید بیشتر از ۱۰٬۰۰۰ ردیف اجرایی داشته باشد.',
    'A session must not exceed 10,000 performed rows including rounds.',
  ],
})
