/**
 * Makes up names and chat lines from a number alone, without random choice or stored state, so the
 * same index gives the same person and text on each run. Indices have to be whole numbers from 0.
 */
const givenNames = [
  'زهرا',
  'علی',
  'مریم',
  'رضا',
  'سارا',
  'حسین',
  'نرگس',
  'امیر',
  'لیلا',
  'پویا',
  'شیوا',
  'کاوه',
  'مهسا',
  'بهرام',
  'نگار',
  'سینا',
  'آیدا',
  'فرهاد',
  'الهام',
  'یاسر',
]
/**
 * Moves on once per 20 given names: index 45 takes given name 5 and family name 2.
 */
const familyNames = ['محمدی', 'حسینی', 'کاظمی', 'رحیمی', 'صادقی', 'نوری', 'شریفی', 'اکبری', 'موسوی', 'جعفری']

const texts = [
  'سلام، خوبی؟',
  'برنامهٔ امروز را انجام دادم.',
  'ست آخر خیلی سخت بود، ولی تمامش کردم!',
  'فردا ساعت چند تمرین داریم؟',
  'ممنون از راهنمایی‌ات.',
  'برای حرکت اسکوات زانویم کمی درد می‌گیرد. وزنه را کمتر کنم یا حرکت دیگری جایش بگذارم؟',
  'باشه 👍',
  'عکس غذای امروز را بعداً می‌فرستم.',
]

/** Returns the name of the person with this number. Names repeat after 200 people. */
export const nameOf = (index: number): string =>
  `${givenNames[index % givenNames.length]} ${familyNames[Math.floor(index / givenNames.length) % familyNames.length]}`

/**
 * Starts again after eight texts, so index 9 gives the text at 1.
 */
export const smallTalk = (index: number): string => texts[index % texts.length] ?? ''
