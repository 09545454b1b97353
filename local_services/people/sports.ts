interface Group {
  id: string
  name: { fa: string; en: string }
}

export interface Sport extends Group {
  /** The sports of a group share their programs and movements. */
  group: Group
}

const group = (digit: number, fa: string, en: string): Group => ({
  id: `6a1d0000-0000-4000-8000-00000000000${digit}`,
  name: { fa, en },
})

const strength = group(1, 'قدرتی', 'Strength')
const endurance = group(2, 'استقامتی', 'Endurance')
const balance = group(3, 'تعادل و انعطاف', 'Balance and mobility')
const martial = group(4, 'رزمی', 'Martial arts')

const sport = (digit: number, of: Group, fa: string, en: string): Sport => ({
  id: `6a1d0000-0000-4000-8000-00000000010${digit}`,
  name: { fa, en },
  group: of,
})

/** The sport that the coach, the athlete and the friend (Mina) have in common. */
export const bodybuilding = sport(0, strength, 'بدنسازی', 'Bodybuilding')

/** All sports that people can join, each in its group. */
export const sports: readonly Sport[] = [
  bodybuilding,
  sport(1, strength, 'وزنه‌برداری', 'Weightlifting'),
  sport(2, strength, 'آمادگی جسمانی', 'Functional fitness'),
  sport(3, endurance, 'دو', 'Running'),
  sport(4, endurance, 'شنا', 'Swimming'),
  sport(5, endurance, 'دوچرخه‌سواری', 'Cycling'),
  sport(6, balance, 'یوگا', 'Yoga'),
  sport(7, balance, 'پیلاتس', 'Pilates'),
  sport(8, martial, 'کشتی', 'Wrestling'),
  sport(9, martial, 'بوکس', 'Boxing'),
]

/** The category above all sports. */
export const allSports = { id: '6a1d0000-0000-4000-8000-000000000200', name: { fa: 'ورزش', en: 'Sports' } }
