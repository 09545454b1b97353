import { defineTexts } from './define_texts'

/** The wallet, payments and their results, earnings of a coach, and purchases. */
export const payments = defineTexts({
  'wallet.money': ['{amount:,} تومان', '{amount:,} toman'],
  'wallet.empty': ['هنوز تراکنشی ندارید', 'No transactions yet'],
  'wallet.no_matching_transactions': [
    'تراکنشی با این فیلترها پیدا نشد',
    'No transactions match these filters',
  ],

  'wallet.payment_success_hint': ['مبلغ به کیف پول شما اضافه شد.', 'The amount was added to your wallet.'],
  'wallet.payment_failure_hint': [
    'مبلغی به کیف پول شما اضافه نشد. اگر از حساب بانکی شما پول کم شده است، با پشتیبانی تماس بگیرید.',
    'Nothing was added to your wallet. If money was taken from your bank account, contact support.',
  ],
  'wallet.payment_waiting_hint': [
    'اگر پرداخت کرده‌اید، تا اعلام نتیجه صبر کنید و دوباره پرداخت نکنید.',
    'If you have paid, wait for the result and do not pay again.',
  ],
  'wallet.payment_checked_pending': [
    'وضعیت بررسی شد؛ پرداخت هنوز تأیید نشده است.',
    'Status checked. The payment has not been confirmed yet.',
  ],
  'wallet.payment_review_status': [
    'نتیجه این پرداخت در حال بررسی است؛ دوباره پرداخت نکنید.',
    'The result of this payment is being reviewed. Do not pay again.',
  ],
  'wallet.payment_unavailable': ['اطلاعات پرداخت در دسترس نیست', 'Payment details are unavailable'],
  'wallet.check_payment_status': ['بررسی وضعیت پرداخت', 'Check payment status'],
  'wallet.return_account_hint': [
    'این پرداخت برای حساب دیگری است؛ برای دیدن نتیجه، به همان حساب بروید.',
    'This payment belongs to another account. Switch to that account to see the result.',
  ],

  'payment.working': ['در حال آماده‌سازی پرداخت…', 'Preparing the payment…'],
  'payment.purchase_success': ['خرید انجام شد', 'Purchase successful'],
  'payment.purchase_success_hint': ['پرداخت شما تأیید شد.', 'Your payment was confirmed.'],
  'payment.purchase_failure_hint': [
    'خرید انجام نشد. اگر از حساب بانکی شما پول کم شده است، با پشتیبانی تماس بگیرید.',
    'The purchase was not completed. If money was taken from your bank account, contact support.',
  ],
  'payment.action_failed': [
    'عملیات انجام نشد؛ دوباره تلاش کنید.',
    'The operation was not completed. Try again.',
  ],
  'payment.load_failed': [
    'اطلاعات مالی دریافت نشد؛ دوباره تلاش کنید.',
    'Financial information could not be loaded. Try again.',
  ],
  'payment.browser_failed': [
    'صفحه پرداخت باز نشد؛ دوباره تلاش کنید.',
    'The payment page could not be opened. Try again.',
  ],
  'payment.invalid_amount': ['مبلغ معتبری وارد کنید', 'Enter a valid amount'],
  'payment.not_found': [
    'این پرداخت در این حساب پیدا نشد؛ اگر با حساب دیگری پرداخت کرده‌اید، به همان حساب بروید.',
    'This payment was not found in this account. If you paid with another account, switch to that one.',
  ],
  'payment.checkout_blocked': [
    'این پرداخت اکنون از این دستگاه ممکن نیست؛ با پشتیبانی تماس بگیرید.',
    'This payment is not possible on this device right now. Contact support.',
  ],
  'payment.order_required': ['سفارشی برای پرداخت پیدا نشد.', 'There is no order to pay for.'],
  'payment.payment_platform_unknown': [
    'روش پرداخت این دستگاه شناخته نشد؛ برنامه را به‌روز کنید.',
    'The way to pay on this device is not known. Update the app.',
  ],
  'payment.installation_source_unknown': [
    'معلوم نیست برنامه از کجا نصب شده است؛ برای پرداخت، آن را از منبع رسمی نصب کنید.',
    'It is not clear where the app was installed from. To pay, install it from an official source.',
  ],
  'payment.installation_state_unavailable': [
    'اطلاعات نصب برنامه خوانده نشد؛ دوباره تلاش کنید.',
    'The app’s installation details could not be read. Try again.',
  ],
  'payment.bazaar_service_unavailable': [
    'پرداخت فروشگاه برنامه در این دستگاه در دسترس نیست.',
    'The app store’s payment service is not available on this device.',
  ],
  'payment.bazaar_service_not_ready': [
    'پرداخت فروشگاه برنامه هنوز آماده نیست؛ کمی بعد دوباره تلاش کنید.',
    'The app store’s payment service is not ready. Try again in a moment.',
  ],
  'payment.bazaar_workout_policy_pending': [
    'پرداخت برنامه تمرینی از راه فروشگاه برنامه هنوز ممکن نیست.',
    'Workout programs cannot be paid for through the app store yet.',
  ],
  'payment.bazaar_verification_policy_pending': [
    'پرداخت هزینه استعلام از راه فروشگاه برنامه هنوز ممکن نیست.',
    'Inquiry fees cannot be paid through the app store yet.',
  ],
  'payment.bazaar_approval_pending': [
    'پرداخت از راه فروشگاه برنامه در انتظار تأیید است.',
    'Payment through the app store is awaiting approval.',
  ],
  'payment.bazaar_dynamic_pricing_contract_required': [
    'این مبلغ از راه فروشگاه برنامه قابل پرداخت نیست.',
    'This amount cannot be paid through the app store.',
  ],
  'payment.bazaar_fallback_not_allowed': [
    'برای این نصب برنامه، پرداخت از راه دیگری مجاز نیست.',
    'This installation of the app does not allow another way to pay.',
  ],
  'payment.status.pending': ['در انتظار پرداخت', 'Awaiting payment'],
  'payment.status.awaitingGateway': ['در انتظار تأیید درگاه', 'Awaiting the gateway'],
  'payment.status.paid': ['پرداخت‌شده', 'Paid'],
  'payment.status.failed': ['ناموفق', 'Failed'],
  'payment.status.cancelled': ['لغوشده', 'Cancelled'],
  'payment.status.expired': ['منقضی‌شده', 'Expired'],
  'payment.status.requiresReview': ['در حال بررسی', 'Under review'],
  'payment.status.unknown': ['نامشخص', 'Unknown'],

  'commerce.refunded': ['بازگردانده‌شده', 'Refunded'],
  'commerce.payment.pending': ['در انتظار پرداخت', 'Awaiting payment'],
  'commerce.payment.awaitingGateway': ['در انتظار تأیید درگاه پرداخت', 'Awaiting the payment gateway'],
  'commerce.payment.paid': ['پرداخت شد', 'Paid'],
  'commerce.payment.failed': ['پرداخت ناموفق بود', 'Payment failed'],
  'commerce.payment.cancelled': ['پرداخت لغو شد', 'Payment cancelled'],
  'commerce.payment.expired': ['مهلت پرداخت تمام شد', 'Payment expired'],
  'commerce.payment.requiresReview': ['پرداخت در حال بررسی است', 'Payment under review'],
  'commerce.payment.unknown': ['وضعیت پرداخت نامشخص است', 'Payment status unknown'],

  'purchases.workout_programs': ['برنامه‌های تمرینی', 'Workout programs'],
  'purchases.assigned_programs': ['برنامه‌های تخصیص‌یافته', 'Assigned programs'],
  'purchases.sports_subscriptions': ['اشتراک‌های ورزشی', 'Sports subscriptions'],
  'purchases.payment_receipt': ['رسید پرداخت', 'Payment receipt'],
  'discount.invalid_code': ['این کد تخفیف معتبر نیست', 'This discount code is not valid'],

  'earnings.title': ['درآمدهای من', 'My earnings'],
  'earnings.payment_history': ['خریدها و پرداخت‌ها', 'Purchases and payments'],
  'earnings.available_balance': ['موجودی قابل برداشت', 'Withdrawable balance'],
  'earnings.show_amounts': ['نمایش مبلغ‌ها', 'Show amounts'],
  'earnings.hide_amounts': ['پنهان کردن مبلغ‌ها', 'Hide amounts'],
  'earnings.blocked_balance': ['درآمد آزادنشده', 'Earnings not released yet'],
  'earnings.payout_pending': ['برداشت در جریان', 'Withdrawal in progress'],
  'earnings.debt_hint': [
    'بدهی تسویه‌نشده دارید؛ تا تسویه آن برداشت ممکن نیست.',
    'You have an outstanding debt. You cannot withdraw until it is settled.',
  ],
  'earnings.withdraw': ['برداشت', 'Withdraw'],
  'earnings.my_bank_accounts': ['حساب‌های بانکی من', 'My bank accounts'],
  'earnings.sales': ['فروش‌ها', 'Sales'],
  'earnings.sale': ['فروش', 'Sale'],
  'earnings.workspace_filter': ['فعالیت ورزشی', 'Sports activity'],
  'earnings.all_workspaces': ['همه فعالیت‌ها', 'All activities'],
  'earnings.gross': ['مبلغ فروش', 'Sale amount'],
  'earnings.commission': ['کمیسیون', 'Commission'],
  'earnings.net': ['سهم شما', 'Your share'],
  'earnings.empty': ['هنوز فروشی ندارید', 'No sales yet'],
  'earnings.empty_filtered': ['در این فعالیت فروشی ندارید', 'No sales in this activity'],
})
