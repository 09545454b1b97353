import { defineTexts } from '../define_texts'

/** Signing up and in, recovering the password, and what a user does with an account. */
export const accountLabels = defineTexts({
  'label.sign_up': ['ورود یا ثبت‌نام', 'Sign in or sign up'],
  'label.phone_number': ['شماره موبایل', 'Phone number'],
  'label.enter_phone_number': ['شماره موبایل خود را وارد کنید', 'Enter your phone number'],
  'label.storage_was_emptied': [
    'مرورگر داده‌های تاورا را از این دستگاه پاک کرده است. دوباره وارد شوید؛ با پشتیبان کلید رمزنگاری، پیام‌هایتان برمی‌گردند.',
    'The browser has deleted what Tavora had stored on this device. Sign in again: with your key backup, your messages come back.',
  ],
  'label.verification_code_will_be_sent': [
    'کد تأیید به این شماره ارسال می‌شود',
    'A verification code will be sent to this number',
  ],
  'label.by_continuing_you_agree': [
    'با ادامه ثبت‌نام، {terms} و {privacy} تاورا را می‌پذیرید.',
    'By continuing, you accept the Tavora {terms} and {privacy}.',
  ],
  'label.registration_terms': ['شرایط استفاده', 'Terms of Use'],
  'label.registration_privacy': ['سیاست حریم خصوصی', 'Privacy Policy'],
  'label.verification_code': ['کد تأیید', 'Verification code'],
  'label.enter_verification_code': ['کد تأیید را وارد کنید', 'Enter verification code'],
  'label.code_sent_to': ['کد به این شماره ارسال شد', 'Code sent to'],
  'label.send_code': ['ارسال کد', 'Send code'],
  'label.resend_code': ['ارسال دوباره کد', 'Resend code'],
  'label.change_phone_number': ['تغییر شماره موبایل', 'Change phone number'],

  'label.two_factor_authentication': ['تأیید دومرحله‌ای', 'Two-Factor Authentication'],
  'label.two_factor_auth_enter_password': [
    'این حساب علاوه بر کد تأیید، رمز دومرحله‌ای هم دارد.',
    'Besides the code, this account has a two-step password.',
  ],
  'label.two_factor_auth_description': [
    'پس از کد تأیید، رمز دومرحله‌ای هم پرسیده می‌شود.',
    'After the verification code you are also asked for your two-step password.',
  ],
  'label.password': ['رمز عبور', 'Password'],
  'label.enter_password': ['رمز عبور را وارد کنید', 'Enter password'],
  'label.enter_your_password': ['رمز عبور خود را وارد کنید', 'Enter your password'],
  'label.show_password': ['نمایش رمز عبور', 'Show password'],
  'label.forgot_password': ['رمز عبور را فراموش کرده‌اید؟', 'Forgot your password?'],

  'label.password_recovery': ['بازیابی رمز عبور', 'Password recovery'],
  'label.password_recovery_enter_phone_number': [
    'شماره موبایل حساب خود را وارد کنید',
    'Enter your account phone number',
  ],
  'label.password_recovery_description': [
    'برای بازیابی رمز عبور، ابتدا کد تأییدی به شماره شما پیامک می‌شود',
    'To recover your password, a verification code will be texted to your number first',
  ],
  'label.password_recovery_requires_two_factor': [
    'بازیابی رمز عبور فقط برای حساب‌هایی ممکن است که تأیید دومرحله‌ای و ایمیل ثبت‌شده دارند',
    'Password recovery is only available for accounts with two-factor authentication and a registered email',
  ],
  'label.send_recovery_code': ['ارسال کد تأیید', 'Send verification code'],
  'label.set_new_password': ['رمز عبور جدید', 'New password'],
  'label.enter_email_recovery_code': [
    'کد ارسال‌شده به ایمیل خود را وارد کنید',
    'Enter the code sent to your email',
  ],
  'label.recovery_code_sent_to_email': [
    'کد بازیابی به این ایمیل ارسال شد',
    'The recovery code was sent to this email',
  ],
  'label.enter_new_password': ['رمز عبور جدید را وارد کنید', 'Enter the new password'],
  'label.confirm_new_password': ['رمز عبور جدید را تکرار کنید', 'Confirm the new password'],
  'label.password_min_length_hint': [
    'رمز عبور باید دست‌کم ۸ نویسه باشد',
    'Password must be at least 8 characters',
  ],
  'label.change_password': ['تغییر رمز عبور', 'Change password'],

  'label.account': ['حساب', 'Account'],
  'label.accounts': ['حساب‌ها', 'Accounts'],
  'label.add_account': ['افزودن حساب', 'Add account'],
  'label.account_management': ['مدیریت حساب', 'Account management'],
  'label.security_and_privacy': ['امنیت و حریم خصوصی', 'Security and privacy'],
  'label.logout': ['خروج از حساب', 'Log out'],
  'label.logout_confirm': ['از این حساب خارج می‌شوید؟', 'Do you want to log out of this account?'],

  'label.change_phone_subtitle': [
    'تغییر امن شماره با تأیید هر دو شماره',
    'Secure phone change with two-step confirmation',
  ],
  'label.change_phone_title': ['تغییر شماره موبایل', 'Change phone number'],
  'label.change_phone_description': [
    'ابتدا شماره فعلی شما را تأیید می‌کنیم، سپس کد تأییدی به شماره جدید می‌فرستیم.',
    'First we verify your current number, then send a confirmation code to the new number.',
  ],
  'label.current_phone_number': ['شماره موبایل فعلی', 'Current phone number'],
  'label.confirm_current_phone': ['تأیید شماره فعلی', 'Confirm current phone'],
  'label.confirm_current_phone_description': [
    'کدی را که به شماره فعلی ارسال شده وارد کنید. اگر تأیید دومرحله‌ای فعال است، رمز عبور فعلی هم لازم است.',
    'Enter the code sent to your current number. With two-step verification, your current password is needed too.',
  ],
  'label.confirm_new_phone': ['تأیید شماره جدید', 'Confirm new phone'],
  'label.phone_changed_successfully': ['شماره موبایل تغییر کرد', 'Phone number changed successfully'],

  'label.delete_account': ['حذف حساب', 'Delete account'],
  'label.delete_account_title': ['حذف حساب', 'Delete account'],
  'label.delete_account_warning': [
    'حذف حساب برگشت‌پذیر نیست. سابقه همکاری برای طرف مقابل باقی می‌ماند و با ثبت‌نام دوباره، حساب جدیدی ساخته می‌شود. ادامه می‌دهید؟',
    'Deleting your account cannot be undone. Your collaboration history stays visible to the other party, and signing up again creates a new account. Continue?',
  ],
  'label.delete_account_enter_code': [
    'برای تأیید حذف حساب، کدی را که به شماره موبایل فعلی شما ارسال شده وارد کنید.',
    'To confirm the deletion, enter the code sent to your current phone number.',
  ],
})
