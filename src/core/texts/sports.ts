import { defineTexts } from './define_texts'

/** Sports activities in detail: choosing and paying for them, the sports profile, collaboration and ratings. */
export const sports = defineTexts({
  'workspace.group_filter': ['گروه رشته‌ها', 'Discipline group'],
  'workspace.discipline_filter': ['رشته', 'Discipline'],
  'workspace.group_single_payment': [
    'یک هزینه اشتراک برای رشته‌های این گروه',
    'One subscription fee for disciplines in this group',
  ],
  'workspace.group_existing_coverage': [
    'پوشش اشتراک فعلی تا {date}؛ انتخاب مدت، این اعتبار را تمدید نمی‌کند.',
    'Covered by your current subscription until {date}. Choosing a period does not extend this coverage.',
  ],
  'workspace.pricing_discount': ['{percent} تخفیف', '{percent} off'],
  'workspace.pricing_discount_code': ['کد تخفیف {code}', 'Discount code {code}'],
  'workspace.invalid_selection': [
    'این انتخاب پذیرفته نشد؛ رشته‌ها را دوباره انتخاب کنید.',
    'This selection was not accepted. Choose your sports again.',
  ],
  'workspace.catalog_not_ready': [
    'اطلاعات این رشته هنوز آماده نیست؛ کمی بعد دوباره تلاش کنید.',
    'The information of this sport is not ready yet. Try again in a moment.',
  ],
  'workspace.pricing_changed': [
    'هزینه تغییر کرده است؛ پیش از ادامه، هزینه جدید را ببینید.',
    'The price has changed. Look at the new price before you continue.',
  ],
  'workspace.group_required': ['یک گروه رشته انتخاب کنید.', 'Choose a discipline group.'],
  'workspace.invalid_group': ['این گروه رشته معتبر نیست.', 'This discipline group is not valid.'],
  'workspace.group_in_use': ['این گروه رشته در حال استفاده است.', 'This discipline group is in use.'],
  'workspace.already_owned': ['این فعالیت ورزشی را از قبل دارید.', 'You already have this sports activity.'],
  'workspace.open_order_exists': [
    'یک سفارش باز دارید؛ ابتدا آن را پرداخت یا لغو کنید',
    'You have an open order. Pay or cancel it first',
  ],
  'workspace.payment_in_progress': [
    'پرداخت این سفارش در جریان است؛ دوباره پرداخت نکنید.',
    'A payment for this order is in progress. Do not pay again.',
  ],
  'workspace.payment_requires_review': [
    'پرداخت این سفارش در حال بررسی است؛ دوباره پرداخت نکنید.',
    'The payment for this order is under review. Do not pay again.',
  ],
  'workspace.request_expired': [
    'مهلت این سفارش تمام شده است؛ درخواست جدیدی ثبت کنید.',
    'This order has expired. Submit a new request.',
  ],

  'workspace.payment.workspace_order': ['سفارش فعالیت ورزشی', 'Sports activity order'],
  'workspace.payment.period': ['دوره پرداخت:', 'Billing period:'],
  'workspace.payment.unknown_period': ['دوره نامشخص', 'Unknown period'],
  'workspace.payment.awaiting_confirmation': ['در انتظار تأیید پرداخت', 'Awaiting payment confirmation'],
  'workspace.payment.awaiting_confirmation_hint': [
    'اگر پرداخت کرده‌اید، تا اعلام نتیجه صبر کنید؛ وگرنه همان پرداخت را ادامه دهید.',
    'If you have paid, wait for the result. Otherwise continue the same payment.',
  ],
  'workspace.payment.previous_attempt_failed': ['پرداخت قبلی ناموفق بود.', 'The previous payment failed.'],
  'workspace.payment.previous_attempt_cancelled': [
    'پرداخت قبلی لغو شد.',
    'The previous payment was cancelled.',
  ],
  'workspace.payment.empty': ['هنوز سفارشی ندارید', 'No orders yet'],
  'workspace.payment.no_matching_orders': ['سفارشی با این وضعیت ندارید', 'No orders with this status'],

  'sports.subscription.read_only': [
    'اشتراک این فعالیت تمام شده است و فقط می‌توانید سوابق را ببینید.',
    'The subscription of this activity has ended. You can only view its history.',
  ],
  'sports.subscription.renew': ['تمدید اشتراک', 'Renew subscription'],
  'sports.subscription_renewal_required': [
    'برای این کار، اشتراک فعالیت ورزشی را تمدید کنید.',
    'Renew the subscription of this sports activity to do this.',
  ],

  'sports.profile.statistics': ['آمار', 'Statistics'],
  'sports.profile.membership_date': ['تاریخ عضویت', 'Member since'],
  'sports.profile.no_visible_details': ['اطلاعاتی برای نمایش نیست', 'No details to show'],
  'sports.rating.insufficient': ['امتیازها هنوز کافی نیست', 'Not enough ratings yet'],
  'sports.rating.edit': ['تغییر امتیاز', 'Change rating'],

  'sports.history.active_athletes': ['ورزشکاران فعال', 'Active athletes'],
  'sports.history.former_athletes': ['ورزشکاران قبلی', 'Former athletes'],
  'sports.history.former_coaches': ['مربیان قبلی', 'Former coaches'],
  'sports.history.all_athletes': ['همه ورزشکاران', 'All athletes'],
  'sports.history.former': ['پایان‌یافته', 'Ended'],
  'sports.history.duration': ['مدت همکاری', 'Time of collaboration'],
  'sports.history.days': ['{n} روز', '{n} {n:day|days}'],
  'sports.history.hours': ['{n} ساعت', '{n} {n:hour|hours}'],
  'sports.history.minutes': ['{n} دقیقه', '{n} {n:minute|minutes}'],
  'sports.history.empty': ['هنوز همکاری‌ای ثبت نشده است', 'No collaborations yet'],
  'sports.history.visibility': [
    'اینکه چه کسانی این فهرست را ببینند، به تنظیمات حریم خصوصی صاحب نمایه بستگی دارد.',
    'Who can see this list depends on the privacy settings of the profile’s owner.',
  ],
  'sports.history.identities_unavailable': [
    'نام برخی افراد اکنون در دسترس نیست.',
    'The names of some people are unavailable right now.',
  ],
  'sports.history.statistics_restricted': [
    'آمار همکاری‌ها محدود شده است.',
    'Collaboration statistics are restricted.',
  ],
  'sports.history.details_restricted': [
    'جزئیات همکاری‌ها محدود شده است.',
    'Collaboration details are restricted.',
  ],

  'sports.privacy.title': ['حریم خصوصی نمایه ورزشی', 'Sports profile privacy'],
  'sports.privacy.help': [
    'موارد محدود را فقط شما و همکاران فعالتان در همین رشته و نقش می‌بینند. برای عمومی بودن جزئیات، آمار هم باید عمومی باشد.',
    'Restricted fields are visible to you and your active collaborators in this category and role. Public details also require public statistics.',
  ],
  'sports.privacy.public': ['عمومی', 'Public'],
  'sports.privacy.restricted': ['محدود', 'Restricted'],
  'sports.privacy.headlineRestricted': ['معرفی کوتاه', 'Headline'],
  'sports.privacy.experienceRestricted': ['سابقه', 'Experience'],
  'sports.privacy.honorsRestricted': ['افتخارات و دستاوردها', 'Honors and achievements'],
  'sports.privacy.membershipDateRestricted': ['تاریخ عضویت', 'Original membership date'],
  'sports.privacy.ratingRestricted': ['خلاصه امتیازها', 'Rating summary'],
  'sports.privacy.relationshipStatisticsRestricted': ['آمار همکاری‌ها', 'Relationship statistics'],
  'sports.privacy.relationshipDetailsRestricted': ['جزئیات همکاری‌ها', 'Relationship details'],

  'sports.relationship.acceptance_blocked_title': [
    'همکاری فعالی وجود دارد',
    'An active collaboration exists',
  ],
  'sports.relationship.active_pair_exists': [
    'شما دو نفر در این رشته از قبل همکاری فعال دارید.',
    'The two of you already have an active collaboration in this sport.',
  ],
  'sports.relationship.active_coach_exists': [
    'این ورزشکار در این رشته از قبل مربی فعال دارد.',
    'This athlete already has an active coach in this sport.',
  ],
  'sports.relationship.end_current_first': [
    'در این رشته مربی فعال دارید. برای پذیرفتن این درخواست، ابتدا همکاری فعلی را پایان دهید.',
    'You already have an active coach in this sport. End that collaboration first to accept this request.',
  ],
  'sports.relationship.athlete_has_coach': [
    'این ورزشکار مربی فعال دارد. درخواست پس از پایان آن همکاری قابل پذیرش است.',
    'This athlete already has an active coach. The request can be accepted once that collaboration has ended.',
  ],
  'sports.relationship.view_current_coach': ['مشاهده مربی فعلی', 'View current coach'],
  'sports.relationship.request_changed': [
    'وضعیت این درخواست تغییر کرده است.',
    'This request’s status has changed.',
  ],
  'sports.relationship.subscription_required': [
    'تا فعال شدن پوشش اشتراک لازم، این درخواست قابل پذیرش نیست.',
    'This request cannot be accepted until the required subscription coverage is active.',
  ],

  'sports.explore.sort_rating': ['بالاترین امتیاز', 'Highest rating'],
  'sports.explore.sort_experience': ['بیشترین سابقه', 'Most experience'],
  'sports.explore.minimum_rating': ['حداقل امتیاز', 'Minimum rating'],
  'sports.explore.minimum_experience': ['حداقل سابقه', 'Minimum experience'],
  'sports.explore.experience': ['{time} سابقه', '{time} of experience'],
  'sports.explore.no_minimum': ['مهم نیست', 'Any'],
})
