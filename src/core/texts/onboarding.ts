import { defineTexts } from './define_texts'

/** The steps in which a new user fills in the profile. */
export const onboarding = defineTexts({
  'profile_onboarding.step': ['مرحله {step} از {total}', 'Step {step} of {total}'],
  'profile_onboarding.name': ['شما را به چه نامی بشناسند؟', 'What should people call you?'],
  'profile_onboarding.name_description': [
    'این نام در گفت‌وگوها و نمایه شما دیده می‌شود. بعداً هم می‌توانید آن را تغییر دهید.',
    'This name appears in your chats and on your profile. You can change it later.',
  ],
  'profile_onboarding.identity': ['عکس نمایه', 'Profile photo'],
  'profile_onboarding.identity_description': [
    'عکسی انتخاب کنید تا مربیان، ورزشکاران و دوستانتان راحت‌تر شما را بشناسند.',
    'Choose a photo so that coaches, athletes and friends recognise you.',
  ],
  'profile_onboarding.information_description': [
    'این اطلاعات اختیاری است. با این دکمه مشخص کنید چه کسانی هر مورد را ببینند.',
    'These details are optional. Use this button to choose who can see each of them.',
  ],
  'profile_onboarding.choose_photo': ['انتخاب عکس', 'Choose a photo'],
  'profile_onboarding.change_photo': ['تغییر عکس', 'Change photo'],
  'profile_onboarding.photo_optional': [
    'عکس اختیاری است؛ بعداً هم می‌توانید آن را اضافه کنید.',
    'A photo is optional. You can also add one later.',
  ],
  'profile_onboarding.cancel_photo_title': ['بارگذاری عکس لغو شود؟', 'Cancel the photo upload?'],
  'profile_onboarding.cancel_photo_message': [
    'بارگذاری عکس هنوز تمام نشده است. اگر این مرحله را ترک کنید، عکس ذخیره نمی‌شود.',
    'The photo has not been uploaded yet. If you leave this step, it will not be saved.',
  ],
  'profile_onboarding.keep_uploading': ['ادامه بارگذاری', 'Keep uploading'],
  'profile_onboarding.cancel_photo_exit': ['لغو و ترک مرحله', 'Cancel and leave'],
  'profile_onboarding.continue': ['ادامه', 'Continue'],
  'profile_onboarding.save_finish': ['ذخیره و پایان', 'Save and finish'],
  'profile_onboarding.skip': ['فعلاً نه', 'Skip for now'],
  'profile.delete_photo': ['حذف عکس نمایه', 'Delete profile photo'],
})
