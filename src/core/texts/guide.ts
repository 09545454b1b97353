import { defineTexts } from './define_texts'

/** The guided tour through the app, and the reminder to back up the message key. */
export const guide = defineTexts({
  'guide.center_title': ['راهنمای برنامه', 'App guide'],
  'guide.start': ['شروع راهنما', 'Start guide'],
  'guide.step': ['راهنما {step} از {total}', 'Tip {step} of {total}'],
  'guide.next': ['بعدی', 'Next'],
  'guide.understood': ['متوجه شدم', 'Got it'],
  'guide.close': ['بستن راهنما', 'Close guide'],
  'guide.choose_conversation': [
    'برای این راهنما، یکی از گفت‌وگوها را باز کن یا گفت‌وگوی جدیدی شروع کن.',
    'For this guide, open a conversation or start a new one.',
  ],

  'guide.home.title': ['آشنایی با برنامه', 'Getting around'],
  'guide.home.description': [
    'بخش‌های برنامه و منوی حساب را پیدا کنید.',
    'Find the app sections and the account menu.',
  ],
  'guide.explore.title': ['پیدا کردن افراد', 'Discover people'],
  'guide.explore.description': [
    'با فیلترها افراد را پیدا کنید و نمایه آن‌ها را ببینید.',
    'Use filters to find people and view their profiles.',
  ],
  'guide.chats.title': ['شروع گفت‌وگو', 'Start a conversation'],
  'guide.chats.description': [
    'گفت‌وگو شروع کنید، وضعیت اتصال را ببینید و گفت‌وگوها را مدیریت کنید.',
    'Start conversations, check your connection and manage chats.',
  ],
  'guide.conversation.title': ['داخل گفت‌وگو', 'Inside a conversation'],
  'guide.conversation.description': [
    'با نمایه مخاطب، امنیت گفت‌وگو، پیوست‌ها و پیام صوتی آشنا شوید.',
    'Learn about contact profiles, conversation security, attachments and voice messages.',
  ],
  'guide.profile.title': ['نمایه شما', 'Your profile'],
  'guide.profile.description': [
    'عکس، نام کاربری و اطلاعات شخصی خود را تنظیم کنید.',
    'Set your photo, username and personal details.',
  ],
  'guide.profileInfo.title': ['اطلاعات شخصی و حریم خصوصی', 'Personal details and privacy'],
  'guide.profileInfo.description': [
    'اطلاعات اختیاری را پر کنید و مشخص کنید دیگران کدام را ببینند.',
    'Fill in optional details and choose which details are visible to others.',
  ],
  'guide.workspace.title': ['شروع ورزش', 'Get started with sports'],
  'guide.workspace.description': [
    'رشته‌های خود را انتخاب کنید و شرایط را بخوانید، سپس به‌عنوان ورزشکار یا مربی درخواست دهید. پس از آن، وضعیت درخواست و پرداخت را پیگیری کنید.',
    'Choose your sports and review the terms before submitting a request as an athlete or coach. Then track the request and its payment status.',
  ],
  'guide.settings.title': ['تنظیمات برنامه', 'App settings'],
  'guide.settings.description': [
    'زبان و اعلان‌ها را تنظیم کنید و راهنماهای برنامه را در مرکز راهنما پیدا کنید.',
    'Choose your language and notification preferences, and find app guides in the guide center.',
  ],
  'guide.security.title': ['امنیت حساب و پیام‌ها', 'Account and message security'],
  'guide.security.description': [
    'با تأیید دومرحله‌ای، نسخه پشتیبان کلید پیام‌ها و دستگاه‌های فعال آشنا شوید.',
    'Learn about two-step sign-in, message key backups and active devices.',
  ],

  'guide.target.home.tabs': [
    'با این نوار بین خانه، گفت‌وگوها، کاوش و تنظیمات جابه‌جا شوید. هر بخش راهنمای خودش را دارد.',
    'Use this bar to switch between Home, Chats, Explore and Settings. Each section has its own guide.',
  ],
  'guide.target.home.menu': [
    'منوی حساب را از اینجا باز کنید تا به نمایه و امنیت حساب خود برسید.',
    'Open the account menu here to find your profile and account security.',
  ],
  'guide.target.explore.filters': [
    'با این فیلترها افراد مناسب خود را پیدا کنید. هر وقت بخواهید می‌توانید آن‌ها را تغییر دهید یا پاک کنید.',
    'Use these filters to find people who match your needs. You can change or clear them anytime.',
  ],
  'guide.target.explore.display': [
    'از اینجا نمای فهرستی یا شبکه‌ای را انتخاب کنید.',
    'Choose between list and grid views here.',
  ],
  'guide.target.explore.person': [
    'کارت هر شخص را بزنید تا نمایه و راه‌های ارتباط یا همکاری با او را ببینید.',
    'Tap a person’s card to view their profile and available contact or collaboration options.',
  ],
  'guide.target.chats.create': [
    'برای پیدا کردن مخاطب و شروع گفت‌وگو، اینجا را بزنید.',
    'Tap here to find a contact and start a conversation.',
  ],
  'guide.target.chats.connection': [
    'این نشانه وضعیت اتصال برنامه را نشان می‌دهد. اگر مشکلی در اتصال بود، اینجا را ببینید.',
    'This indicator shows the app’s connection status. Check here when there is a connection problem.',
  ],
  'guide.target.chats.row': [
    'برای باز کردن گفت‌وگو، آن را بزنید. برای انتخاب و مدیریت چند گفت‌وگو، انگشت خود را روی یکی نگه دارید.',
    'Tap a chat to open it. Long-press one to select and manage multiple chats.',
  ],
  'guide.target.conversation.profile': [
    'برای باز کردن نمایه مخاطب، عکس او را بزنید.',
    'Tap the contact’s photo to open their profile.',
  ],
  'guide.target.conversation.security': [
    'با این دکمه رمزنگاری و حذف خودکار پیام‌های این گفت‌وگو را مدیریت کنید. نسخه پشتیبان کلید پیام‌ها در امنیت حساب است.',
    'Use this button to manage encryption and automatic deletion for this conversation. Message key backup is in account security.',
  ],
  'guide.target.conversation.attach': [
    'با این دکمه عکس، ویدیو و فایل پیوست کنید.',
    'Use this button to attach photos, videos and files.',
  ],
  'guide.target.conversation.voice': [
    'با میکروفون پیام صوتی بفرستید. هنگام ضبط، راهنما کنار می‌رود.',
    'Use the microphone to send a voice message. The guide stays out of the way while you record.',
  ],
  'guide.target.profile.avatar': [
    'با دکمه دوربین، عکس نمایه خود را انتخاب یا اضافه کنید.',
    'Use the camera button to choose or add a profile photo.',
  ],
  'guide.target.profile.username': [
    'با نام کاربری، دیگران راحت‌تر شما را پیدا می‌کنند. انتخاب آن اختیاری است.',
    'A username helps people find you. Choosing one is optional.',
  ],
  'guide.target.profile.info': [
    'اطلاعات شخصی خود و اینکه چه کسانی آن را ببینند، از اینجا باز می‌شود.',
    'Open your personal details and their visibility settings here.',
  ],
  'guide.target.profileInfo.privacy': [
    'از اینجا مشخص کنید دیگران کدام اطلاعات نمایه را ببینند. تغییرات با ذخیره فرم اعمال می‌شود.',
    'Choose which profile details are visible to others here. Your changes are applied when you save the form.',
  ],
  'guide.target.profileInfo.form': [
    'این اطلاعات اختیاری است. فقط آنچه را می‌خواهید بنویسید.',
    'These details are optional. Only fill in what you want to share.',
  ],
  'guide.target.profileInfo.save': [
    'با ذخیره، اطلاعات و انتخاب‌های حریم خصوصی با هم اعمال می‌شوند. در راه‌اندازی اولیه می‌توانید از این مرحله بگذرید.',
    'Saving applies your details and privacy choices together. During first-time setup, you can also skip this step.',
  ],
  'guide.target.workspace.categories': [
    'رشته‌های مورد نیاز خود را انتخاب کنید. درخواست با همان نقشی ثبت می‌شود که با آن وارد شده‌اید: ورزشکار یا مربی.',
    'Choose the categories you need. Your request uses the member or mentor role you entered with.',
  ],
  'guide.target.workspace.conditions': [
    'پیش از ادامه، هزینه، مدت و شرایط درخواست را مرور کنید.',
    'Review the cost, duration and request terms before continuing.',
  ],
  'guide.target.workspace.submit': [
    'با این دکمه درخواست شما ثبت می‌شود. سپس وضعیت درخواست و پرداخت را در بخش مربوط پیگیری کنید.',
    'This button submits your request. Afterwards, follow its request and payment status in the relevant section.',
  ],
  'guide.target.settings.language': [
    'زبان برنامه را از اینجا انتخاب کنید. راهنماها هم به همان زبان می‌شوند.',
    'Choose the app’s language here. Guides will use that language too.',
  ],
  'guide.target.settings.notifications': [
    'اعلان‌ها را از اینجا مدیریت کنید. مجوز اعلان در دستگاه شما هم باید فعال باشد.',
    'Manage notifications here. Notification permission on your device also needs to be enabled.',
  ],
  'guide.target.security.twoFactor': [
    'تأیید دومرحله‌ای از دسترسی به حساب شما محافظت می‌کند. نسخه پشتیبان کلید پیام‌ها تنظیم جداگانه‌ای است.',
    'Two-step sign-in protects access to your account. Message key backup is a separate setting.',
  ],
  'guide.target.security.backup': [
    'نسخه پشتیبان کلید کمک می‌کند پس از نصب دوباره، پیام‌های رمزنگاری‌شده خود را بخوانید. رمز آن را در جای امنی نگه دارید.',
    'A key backup helps you read your encrypted messages after reinstalling. Keep its password somewhere safe.',
  ],
  'guide.target.security.devices': [
    'دستگاه‌ها و نشست‌های فعال را از اینجا مرور کنید و هر کدام را که نمی‌شناسید ببندید.',
    'Review active devices and sessions here, and close any you do not recognize.',
  ],

  'guide.backup.title': ['پیام‌هایتان را قابل بازیابی نگه دارید', 'Keep your messages recoverable'],
  'guide.backup.explanation': [
    'کلید خواندن پیام‌های رمزنگاری‌شده در همین دستگاه است. بدون نسخه پشتیبان کلید، پس از حذف برنامه یا تعویض گوشی ممکن است نتوانید پیام‌های قبلی را بخوانید.',
    'The key for reading encrypted messages is on this device. Without a key backup, you may be unable to read earlier messages after uninstalling the app or changing phones.',
  ],
  'guide.backup.password_note': [
    'این نسخه پشتیبان، کلید خواندن پیام‌های شما را حفظ می‌کند. برای بازیابی آن رمز پشتیبان لازم است و کد پیامکی ورود جای آن را نمی‌گیرد. این رمز را در جای امنی نگه دارید.',
    'This backup preserves your message-reading key. Restoring it requires your backup password; an SMS sign-in code cannot replace it. Keep that password somewhere safe.',
  ],
  'guide.backup.missing': ['کلید پیام‌های شما نسخه پشتیبان ندارد', 'Your message key has no backup'],
  'guide.backup.short_warning': ['بدون نسخه پشتیبان کلید', 'No key backup'],
  'guide.backup.create': ['ساخت نسخه پشتیبان کلید', 'Create a key backup'],
  'guide.backup.dismiss': ['بستن', 'Close'],
})
