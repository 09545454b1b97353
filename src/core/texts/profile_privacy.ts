import { defineTexts } from './define_texts'

/** Who sees which personal detail. */
export const profilePrivacy = defineTexts({
  'profile_privacy.title': ['حریم خصوصی اطلاعات', 'Privacy of your details'],
  'profile_privacy.explanation': [
    'اطلاعات عمومی را همه می‌بینند. اطلاعات محدود فقط برای خودتان و مربی‌ای که با او همکاری فعال دارید نمایش داده می‌شود.',
    'Everyone can see public details. Restricted details are visible only to you and to a coach you actively collaborate with.',
  ],
  'profile_privacy.public': ['عمومی', 'Public'],
  'profile_privacy.restricted': ['محدود', 'Restricted'],
  'profile_privacy.age_discovery_hint': [
    'اگر عمومی باشد، دیگران می‌توانند شما را با فیلتر سن پیدا کنند.',
    'While public, others can find you with the age filter.',
  ],
  'profile_privacy.gender_discovery_hint': [
    'اگر عمومی باشد، دیگران می‌توانند شما را با فیلتر جنسیت پیدا کنند.',
    'While public, others can find you with the gender filter.',
  ],
  'profile_privacy.save_with_form': [
    'این انتخاب‌ها با ذخیره فرم اعمال می‌شوند.',
    'These choices take effect when you save the form.',
  ],
  'profile_privacy.clear_birth_date': ['پاک کردن تاریخ تولد', 'Clear birth date'],
  'profile_privacy.clear_location': ['پاک کردن مکان', 'Clear location'],
  'profile_privacy.location_incomplete': [
    'کشور، استان و شهر را انتخاب کنید یا کل مکان را پاک کنید.',
    'Select a country, province and city, or clear the entire location.',
  ],
  'profile_privacy.unavailable': ['این اطلاعات دریافت نشد', 'These details could not be loaded'],
  'profile_privacy.changed_elsewhere': [
    'در این فاصله در جای دیگری تغییر کرده است: {fields}. آنچه نوشته‌اید مانده است؛ نگاه کنید و دوباره ذخیره کنید.',
    'Changed elsewhere in the meantime: {fields}. What you typed is still here. Look at it and save again.',
  ],
  'profile_privacy.not_entered': ['وارد نشده', 'Not entered'],
  'profile_privacy.cm': ['سانتی‌متر', 'cm'],
  'profile_privacy.kg': ['کیلوگرم', 'kg'],
  'profile_privacy.field_fullName': ['نام و نام خانوادگی', 'Full name'],
  'profile_privacy.field_birthDate': ['سن', 'Age'],
  'profile_privacy.field_gender': ['جنسیت', 'Gender'],
  'profile_privacy.field_location': ['مکان', 'Location'],
  'profile_privacy.field_height': ['قد', 'Height'],
  'profile_privacy.field_weight': ['وزن', 'Weight'],
  'profile_privacy.field_bloodType': ['گروه خونی', 'Blood type'],
})
