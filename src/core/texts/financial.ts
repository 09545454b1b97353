import { defineTexts } from './define_texts'

/** Verifying identity and bank accounts, withdrawing earnings, and the list of transactions. */
export const financial = defineTexts({
  'financial.national_id': ['کد ملی', 'National ID'],
  'financial.invalid_national_id': ['کد ملی معتبر نیست', 'Invalid national ID'],
  'financial.verify_national_id': ['تأیید کد ملی', 'Verify national ID'],
  'financial.identity_hint': [
    'کد ملی باید متعلق به صاحب همین شماره موبایل باشد.',
    'The national ID must belong to the owner of this phone number.',
  ],
  'financial.identity_required': ['ابتدا کد ملی خود را تأیید کنید.', 'Verify your national ID first.'],
  'financial.enter_national_id_in_profile': [
    'کد ملی خود را در نمایه وارد کنید',
    'Enter your national ID in your profile',
  ],
  'financial.complete_identity': ['تکمیل اطلاعات هویتی', 'Complete identity information'],
  'financial.correct_details': ['اصلاح مشخصات', 'Correct your details'],
  'financial.complete_birth_date': ['ثبت تاریخ تولد', 'Add birth date'],
  'financial.birth_date_required': [
    'برای تأیید حساب بانکی، تاریخ تولد خود را در نمایه ثبت کنید.',
    'To verify a bank account, add your birth date to your profile.',
  ],
  'financial.identity_change_hint': [
    'با ذخیره کد ملی جدید، تأیید قبلی از بین می‌رود و باید کد ملی جدید را تأیید کنید.',
    'Saving a different national ID ends the current verification. You will need to verify again.',
  ],
  'financial.identity_history': ['سابقه هویت', 'Identity history'],
  'financial.phone_change_title': [
    'تأیید مالی پس از تغییر شماره',
    'Financial verification after a phone change',
  ],
  'financial.phone_change_warning': [
    'با تغییر شماره موبایل، تأیید کد ملی و حساب‌های بانکی باطل می‌شود و باید آن‌ها را دوباره تأیید یا بایگانی کنید. مقصد برداشت‌های ثبت‌شده تغییر نمی‌کند.',
    'Changing your phone number invalidates the verification of your national ID and bank accounts. Verify them again or archive them. Withdrawals already registered keep their destination.',
  ],

  'financial.verification_step_identity': ['۱. تأیید کد ملی', '1. Verify your national ID'],
  'financial.verification_step_bank': ['۲. تأیید حساب بانکی', '2. Verify your bank account'],
  'financial.verification_fee': ['هزینه استعلام', 'Inquiry fee'],
  'financial.fee_terms': [
    'این هزینه برای یک استعلام است. اگر استعلام بی‌پاسخ بماند، تکرار آن هزینه‌ای ندارد.',
    'The fee covers one inquiry. If it ends without an answer, you can repeat it free of charge.',
  ],
  'financial.begin_verification': ['شروع تأیید', 'Start verification'],
  'financial.pay_and_verify': ['پرداخت {amount} و احراز', 'Pay {amount} and verify'],
  'financial.fee_paid_waiting': ['هزینه پرداخت شد؛ در انتظار استعلام', 'Fee paid; waiting for the inquiry'],
  'financial.inquiry_retry_required': [
    'استعلام بی‌پاسخ ماند و باید تکرار شود',
    'The inquiry got no answer and needs to be repeated',
  ],
  'financial.retry_inquiry': ['تکرار رایگان استعلام', 'Repeat the inquiry for free'],
  'financial.verification_not_matched': [
    'این اطلاعات با مشخصات شما مطابقت نداشت. آن را بررسی کنید و دوباره اقدام کنید.',
    'This information does not match your details. Check it and start again.',
  ],
  'financial.verification_cancelled_hint': [
    'این درخواست بسته شده است؛ می‌توانید درخواست جدیدی شروع کنید.',
    'This request is closed. You can start a new one.',
  ],
  'financial.verification_refund_hint': [
    'هزینه این درخواست به شما بازمی‌گردد.',
    'The fee of this request is refunded to you.',
  ],
  'financial.verification_target_changed': [
    'اطلاعات این درخواست تغییر کرده است؛ از ابتدا شروع کنید.',
    'The information behind this request has changed. Start again.',
  ],
  'financial.profile_changed': [
    'این اطلاعات در جای دیگری تغییر کرده است؛ صفحه را به‌روز کنید و دوباره تلاش کنید.',
    'This information was changed elsewhere. Refresh the page and try again.',
  ],
  'financial.authorization_invalid': [
    'مجوز این عملیات دیگر معتبر نیست؛ از ابتدا شروع کنید.',
    'The authorization for this is no longer valid. Start again.',
  ],
  'financial.pending_attempt': [
    'یک عملیات قبلی هنوز باز است؛ پیش از شروع دوباره، نتیجه آن را بررسی کنید.',
    'An earlier attempt is still open. Check its result before you start again.',
  ],
  'financial.operation_in_progress': [
    'عملیات دیگری در جریان است؛ تا پایان آن صبر کنید.',
    'Another operation is in progress. Wait until it has finished.',
  ],
  'financial.unavailable': [
    'این خدمت مالی اکنون برای شما در دسترس نیست.',
    'This financial service is not available to you right now.',
  ],
  'financial.payment_expired': [
    'مهلت این پرداخت تمام شده است؛ از ابتدا شروع کنید.',
    'This payment has expired. Start again.',
  ],

  'financial.bank_accounts': ['حساب‌های بانکی', 'Bank accounts'],
  'financial.no_bank_accounts': ['هنوز حساب بانکی ثبت نکرده‌اید', 'You have not added a bank account yet'],
  'financial.add_bank': ['افزودن حساب بانکی', 'Add bank account'],
  'financial.edit_bank': ['ویرایش حساب بانکی', 'Edit bank account'],
  'financial.verify_bank': ['تأیید حساب بانکی', 'Verify bank account'],
  'financial.archive_bank': ['بایگانی حساب بانکی', 'Archive bank account'],
  'financial.bank_archive_hint': [
    'این حساب به بایگانی می‌رود و دیگر نمی‌توانید برای برداشت آن را انتخاب کنید. ادامه می‌دهید؟',
    'This account moves to the archive and can no longer be chosen for withdrawals. Continue?',
  ],
  'financial.bank_actions': ['گزینه‌های حساب بانکی', 'Bank account options'],
  'financial.bank_unavailable': [
    'این حساب بانکی دیگر در دسترس نیست',
    'This bank account is no longer available',
  ],
  'financial.bank_label': ['نام حساب', 'Account name'],
  'financial.iban': ['شماره شبا', 'IBAN'],
  'financial.invalid_iban': ['شماره شبا معتبر نیست', 'Invalid IBAN'],
  'financial.duplicate_bank': ['این شماره شبا قبلاً ثبت شده است', 'This IBAN has already been added'],
  'financial.bank_edit_hint': [
    'برای حفظ شماره شبای فعلی، این قسمت را خالی بگذارید.',
    'To keep the current IBAN, leave the field empty.',
  ],
  'financial.bank_immutable': [
    'شماره شبای این حساب دیگر قابل تغییر نیست؛ برای شماره دیگر، حساب جدیدی اضافه کنید.',
    'The IBAN of this account can no longer be changed. For another IBAN, add a new account.',
  ],
  'financial.bank_hint': [
    'حساب بانکی باید به نام خود شما باشد.',
    'The bank account must be in your own name.',
  ],
  'financial.bank_identity_prerequisite': ['ابتدا کد ملی خود را تأیید کنید', 'Verify your national ID first'],
  'financial.bank_identity_prerequisite_hint': [
    'پس از تأیید کد ملی، می‌توانید حساب بانکی را هم تأیید کنید.',
    'A bank account can be verified once your national ID is.',
  ],
  'financial.archived_accounts': ['حساب‌های بایگانی‌شده', 'Archived accounts'],
  'financial.select_bank': ['حساب بانکی را انتخاب کنید', 'Choose a bank account'],
  'financial.verified_bank_required': [
    'برای برداشت، به یک حساب بانکی تأییدشده نیاز دارید.',
    'You need a verified bank account to withdraw.',
  ],

  'financial.withdrawable_balance': ['موجودی قابل برداشت', 'Withdrawable balance'],
  'financial.request_withdrawal': ['درخواست برداشت', 'Request a withdrawal'],
  'financial.amount_toman': ['مبلغ (تومان)', 'Amount (toman)'],
  'financial.withdrawal_hint': [
    'پس از تأیید شما، این مبلغ رزرو و پس از بررسی به حساب بانکی واریز می‌شود. تا وقتی درخواست بررسی نشده است، می‌توانید آن را لغو کنید.',
    'Once you confirm, this amount is reserved and paid to the bank account after a review. You can cancel the request until it has been reviewed.',
  ],
  'financial.confirm_withdrawal': ['تأیید برداشت', 'Confirm withdrawal'],
  'financial.view_withdrawal': ['مشاهده برداشت', 'View withdrawal'],
  'financial.withdrawal_details': ['جزئیات برداشت', 'Withdrawal details'],
  'financial.active_withdrawal': ['یک برداشت در جریان دارید', 'You have a withdrawal in progress'],
  'financial.withdrawal_recovered': [
    'درخواست برداشت قبلی شما ثبت شده است',
    'Your earlier withdrawal request was registered',
  ],
  'financial.withdrawal_unregistered_attempt': [
    'معلوم نیست درخواست برداشت قبلی ثبت شده باشد. با ادامه، همان درخواست با همان مبلغ و حساب دوباره ارسال می‌شود و دو بار پرداخت نمی‌شود.',
    'Your last withdrawal request may not have been registered. Continue to send the same request again, with the same amount and account. It will not be paid twice.',
  ],
  'financial.give_up_withdrawal': ['صرف‌نظر از این برداشت', 'Give up this withdrawal'],
  'financial.give_up_withdrawal_hint': [
    'اگر درخواست ثبت نشده باشد، کنار گذاشته می‌شود و می‌توانید برداشت دیگری شروع کنید. اگر ثبت شده باشد، همین‌جا آن را می‌بینید.',
    'If the request was never registered, it is dropped and you can start another one. If it was, you will see it here.',
  ],
  'financial.withdrawal_review_hint': [
    'این برداشت در حال بررسی است؛ درخواست دیگری لازم نیست.',
    'This withdrawal is under review. You do not need to request it again.',
  ],
  'financial.cancel_withdrawal': ['لغو برداشت', 'Cancel withdrawal'],
  'financial.cancel_withdrawal_hint': [
    'درخواست برداشت لغو شود؟ مبلغ رزروشده به موجودی قابل برداشت شما برمی‌گردد.',
    'Cancel this withdrawal request? The reserved amount returns to your withdrawable balance.',
  ],
  'financial.withdrawal_bounds': [
    'مبلغ در محدوده مجاز برداشت نیست.',
    'The amount is outside the withdrawal limits.',
  ],
  'financial.withdrawal_bounds_message': [
    'مبلغ برداشت باید بین {min} و {max} باشد.',
    'Withdrawal amount must be between {min} and {max}.',
  ],
  'financial.withdrawal_daily_limit': [
    'به سقف برداشت روزانه رسیده‌اید؛ فردا دوباره تلاش کنید.',
    'You have reached the daily withdrawal limit. Try again tomorrow.',
  ],
  'financial.insufficient_balance': [
    'این مبلغ از موجودی قابل برداشت شما بیشتر است.',
    'This amount is more than your withdrawable balance.',
  ],
  'financial.debt_outstanding': [
    'بدهی تسویه‌نشده دارید؛ تا تسویه آن برداشت ممکن نیست.',
    'You have an outstanding debt. You cannot withdraw until it is settled.',
  ],
  'financial.sale_on_hold': [
    'بخشی از این مبلغ مربوط به فروشی است که هنوز آزاد نشده است.',
    'Part of this amount comes from a sale that has not been released yet.',
  ],
  'financial.policy_missing': [
    'محدوده برداشت هنوز تعیین نشده است؛ بعداً دوباره تلاش کنید.',
    'Withdrawal limits have not been set yet. Try again later.',
  ],

  'financial.transactions': ['تراکنش‌ها', 'Transactions'],
  'financial.transaction_details': ['جزئیات تراکنش', 'Transaction details'],
  'financial.reference_number': ['شماره پیگیری', 'Reference number'],
  'financial.filters': ['فیلترها', 'Filters'],
  'financial.type': ['نوع', 'Type'],
  'financial.status_label': ['وضعیت', 'Status'],
  'financial.all': ['همه', 'All'],
  'financial.search': ['جست‌وجو', 'Search'],
  'financial.minimum_filter': ['حداقل مبلغ (تومان)', 'Minimum amount (toman)'],
  'financial.maximum_filter': ['حداکثر مبلغ (تومان)', 'Maximum amount (toman)'],
  'financial.from_date': ['از تاریخ', 'From date'],
  'financial.to_date': ['تا تاریخ', 'To date'],
  'financial.clear_dates': ['پاک کردن تاریخ‌ها', 'Clear dates'],
  'financial.invalid_filters': ['بازه مبلغ یا تاریخ درست نیست', 'The range of amounts or dates is not valid'],
  'financial.apply_filters': ['اعمال فیلترها', 'Apply filters'],
  'financial.clear_filters': ['پاک کردن فیلترها', 'Clear filters'],
  'financial.no_requests': ['موردی برای نمایش نیست', 'Nothing to show'],
  'financial.required_field': ['این قسمت را پر کنید', 'This field is required'],
  'financial.continue': ['ادامه', 'Continue'],
  'financial.close': ['بستن', 'Close'],
  'financial.confirm': ['تأیید', 'Confirm'],

  'financial.status.Requested': ['درخواست‌شده', 'Requested'],
  'financial.status.Approved': ['تأییدشده', 'Approved'],
  'financial.status.Processing': ['در حال انجام', 'Processing'],
  'financial.status.RequiresReview': ['در حال بررسی', 'Under review'],
  'financial.status.Completed': ['انجام‌شده', 'Completed'],
  'financial.status.Rejected': ['ردشده', 'Rejected'],
  'financial.status.Cancelled': ['لغوشده', 'Cancelled'],
  'financial.status.Pending': ['در انتظار', 'Pending'],
  'financial.status.Failed': ['ناموفق', 'Failed'],
  'financial.status.Refunded': ['بازگردانده‌شده', 'Refunded'],
  'financial.status.RefundPending': ['در انتظار بازگشت وجه', 'Refund pending'],
  'financial.status.Paid': ['پرداخت‌شده', 'Paid'],
  'financial.status.AwaitingPayment': ['در انتظار پرداخت', 'Awaiting payment'],
  'financial.status.Checking': ['در حال استعلام', 'Checking'],
  'financial.status.NotMatched': ['عدم تطابق', 'Not matched'],
  'financial.status.Expired': ['منقضی‌شده', 'Expired'],
  'financial.status.Verified': ['تأییدشده', 'Verified'],
  'financial.status.Unverified': ['تأییدنشده', 'Not verified'],
  'financial.status.Archived': ['بایگانی‌شده', 'Archived'],
  'financial.status.DestinationViewed': ['حساب مقصد دیده شد', 'Destination account viewed'],

  'financial.kind.Purchase': ['خرید', 'Purchase'],
  'financial.kind.Sale': ['فروش', 'Sale'],
  'financial.kind.TopUp': ['افزایش موجودی', 'Top-up'],
  'financial.kind.Withdrawal': ['برداشت', 'Withdrawal'],
  'financial.kind.Refund': ['بازگشت وجه', 'Refund'],
  'financial.kind.VerificationFee': ['هزینه استعلام', 'Inquiry fee'],
  'financial.kind.Ledger': ['گردش حساب', 'Ledger entry'],

  'financial.history.Changed': ['تغییر کرد', 'Changed'],
  'financial.history.Archived': ['بایگانی شد', 'Archived'],
})
