import { defineTexts } from '../define_texts'

/** The profile of a person: name, photo, personal information and places. */
export const profileLabels = defineTexts({
  'label.profile': ['نمایه', 'Profile'],
  'label.loading_profile': ['در حال دریافت نمایه…', 'Loading profile…'],
  'label.profile_load_failed': ['نمایه دریافت نشد', 'The profile could not be loaded'],
  'label.profile_unavailable': ['نمایه در دسترس نیست', 'Profile unavailable'],
  'label.profile_unavailable_description': [
    'نمی‌توانید اطلاعات این کاربر را ببینید.',
    'You cannot view this user’s information.',
  ],
  'label.profile_not_found': ['نمایه پیدا نشد', 'Profile not found'],
  'label.profile_not_found_description': [
    'اطلاعاتی از این کاربر ذخیره نشده است. اتصال خود را بررسی کنید و دوباره تلاش کنید.',
    'No information is stored for this user. Check your connection and try again.',
  ],
  'label.complete_profile': ['تکمیل نمایه', 'Complete profile'],
  'label.complete_profile_title': ['نمایه خود را کامل کنید', 'Complete your profile'],
  'label.complete_profile_description': [
    'با نمایه کامل، دیگران شما را راحت‌تر می‌شناسند.',
    'With a complete profile, others recognise you more easily.',
  ],
  'label.profile_empty_self_description': [
    'نمایه نمایشی شما هنوز آماده نیست. اطلاعات نمایه را کامل کنید یا دوباره آن را دریافت کنید.',
    'Your display profile is not available yet. Complete your profile details or try loading it again.',
  ],
  'label.edit_profile_information': ['ویرایش اطلاعات نمایه', 'Edit profile information'],

  'label.name': ['نام', 'Name'],
  'label.chat_display_name': ['نام نمایشی در گفت‌وگو', 'Chat display name'],
  'label.profile_name_description': [
    'نام باید بین ۱ تا ۳۰ نویسه باشد',
    'Name must be between 1 and 30 characters',
  ],
  'label.user_name': ['نام کاربری', 'Username'],
  'label.username': ['نام کاربری', 'Username'],
  'label.username_description': [
    'کاربران می‌توانند شما را با این نام کاربری پیدا کنند. از ۳ تا ۲۰ نویسه استفاده کنید (فقط حروف و رقم‌های انگلیسی؛ با حرف شروع شود).',
    'Users can find you by this username. Use 3 to 20 characters (letters and numbers only, must start with a letter).',
  ],
  'label.username_available': [
    'آفرین، می‌توانید از این نام کاربری استفاده کنید',
    'Congratulations, you can use this username',
  ],
  'label.username_unavailable': ['این نام کاربری در دسترس نیست', 'This username is unavailable'],
  'label.bio': ['درباره من', 'Bio'],
  'label.bio_description': ['حداکثر ۱۲۰ نویسه', 'Maximum 120 characters'],
  'label.mobileNumber': ['شماره موبایل', 'Phone number'],

  'label.additional_information': ['اطلاعات شخصی', 'Personal information'],
  'label.identity_information': ['اطلاعات هویتی', 'Identity information'],
  'label.identity_information_hint': [
    'نام، کد ملی، تاریخ تولد و جنسیت؛ همه اختیاری است.',
    'Name, national ID, birth date and gender. All of it is optional.',
  ],
  'label.full_name': ['نام و نام خانوادگی', 'Full name'],
  'label.full_name_hint': ['نام و نام خانوادگی خود را بنویسید', 'Write your first and last name'],
  'label.birth_date': ['تاریخ تولد', 'Birth date'],
  'label.birth_date_hint': ['تاریخ تولد خود را انتخاب کنید', 'Choose your birth date'],
  'label.gender': ['جنسیت', 'Gender'],
  'label.gender_female': ['زن', 'Female'],
  'label.gender_male': ['مرد', 'Male'],
  'label.gender_unknown': ['نامشخص', 'Unknown'],
  'label.physical_information': ['اطلاعات بدنی', 'Physical information'],
  'label.physical_information_hint': [
    'قد، وزن و گروه خونی به مربی در تنظیم برنامه کمک می‌کند.',
    'Height, weight and blood type help a coach plan your training.',
  ],
  'label.height_cm': ['قد (سانتی‌متر)', 'Height (cm)'],
  'label.weight_kg': ['وزن (کیلوگرم)', 'Weight (kg)'],
  'label.blood_type': ['گروه خونی', 'Blood type'],
  // The invisible mark keeps the plus or minus sign after the letter in a right-to-left line.
  'label.blood_type_a_positive': ['A+\u200e', 'A+'],
  'label.blood_type_a_negative': ['A-\u200e', 'A-'],
  'label.blood_type_b_positive': ['B+\u200e', 'B+'],
  'label.blood_type_b_negative': ['B-\u200e', 'B-'],
  'label.blood_type_ab_positive': ['AB+\u200e', 'AB+'],
  'label.blood_type_ab_negative': ['AB-\u200e', 'AB-'],
  'label.blood_type_o_positive': ['O+\u200e', 'O+'],
  'label.blood_type_o_negative': ['O-\u200e', 'O-'],

  'label.location': ['مکان', 'Location'],
  'label.location_profile_hint': [
    'کشور، استان و شهر خود را با هم انتخاب کنید.',
    'Choose your country, province and city together.',
  ],
  'label.country': ['کشور', 'Country'],
  'label.province': ['استان', 'Province'],
  'label.city': ['شهر', 'City'],
  'label.select_country': ['انتخاب کشور', 'Select country'],
  'label.select_province': ['انتخاب استان', 'Select province'],
  'label.select_city': ['انتخاب شهر', 'Select city'],
  'label.select_country_first': ['ابتدا کشور را انتخاب کنید', 'Select a country first'],
  'label.select_province_first': ['ابتدا استان را انتخاب کنید', 'Select a province first'],
  'label.retry_location_options': ['دریافت دوباره مکان‌ها', 'Retry loading locations'],
})
