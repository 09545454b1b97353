/** The posture of the figure in the drawn picture. */
export type Pose =
  | 'bend'
  | 'climb'
  | 'crunch'
  | 'curl'
  | 'hang'
  | 'jump'
  | 'kneel'
  | 'lie'
  | 'lunge'
  | 'overhead'
  | 'plank'
  | 'raise'
  | 'reach'
  | 'row'
  | 'sit'
  | 'squat'
  | 'stand'

/**
 * What the figure holds or works against, kept apart from the posture so that one pose serves
 * several tools: 'squat' goes with 'barbell' for the back squat and with 'kettlebell' for the
 * goblet squat. 'cable' also stands for machines such as the seated chest press, while 'nothing'
 * covers more than floor exercises: pull-ups, the leg press and the box jump have it too.
 */
export type Tool = 'barbell' | 'cable' | 'dumbbells' | 'kettlebell' | 'nothing'

/**
 * A category has no id here, only a name and its movements, so code that refers to an entry has to
 * go by its text. `Training.measure` does so for four barbell lifts, among them 'ددلیفت'. It
 * compares whole names and falls back to an empty movement id when none matches, so a changed
 * spelling here would raise no error there.
 */
interface StartingCategory {
  name: string
  /**
   * Each entry is a tuple, so position gives the meaning: in ['اسکوات جام', 'squat', 'kettlebell']
   * the figure squats and holds a kettlebell. `Pose` and `Tool` have no value in common, which
   * lets the type checker reject an entry with the two swapped or with a misspelt value. The name
   * is any string and is not checked, not even for duplicates; a lookup with `find` would stop at
   * the first of two equal names.
   */
  movements: [name: string, pose: Pose, tool: Tool][]
}

/** The movements with which every library for strength sports begins. */
export const startingMovements: StartingCategory[] = [
  {
    name: 'سینه',
    movements: [
      ['پرس سینه هالتر', 'lie', 'barbell'],
      ['پرس بالاسینه هالتر', 'lie', 'barbell'],
      ['پرس سینه دمبل', 'lie', 'dumbbells'],
      ['پرس بالاسینه دمبل', 'lie', 'dumbbells'],
      ['قفسه سینه دمبل', 'lie', 'dumbbells'],
      ['کراس‌اور سیم‌کش', 'reach', 'cable'],
      ['پرس سینه دستگاه', 'sit', 'cable'],
      ['شنا سوئدی', 'plank', 'nothing'],
      ['پارالل', 'hang', 'nothing'],
    ],
  },
  {
    name: 'پشت',
    movements: [
      ['بارفیکس', 'hang', 'nothing'],
      ['بارفیکس دست‌برعکس', 'hang', 'nothing'],
      ['زیربغل سیم‌کش از بالا', 'sit', 'cable'],
      ['زیربغل قایقی', 'sit', 'cable'],
      ['زیربغل هالتر خم', 'row', 'barbell'],
      ['زیربغل دمبل تک‌دست', 'row', 'dumbbells'],
      ['ددلیفت', 'bend', 'barbell'],
      ['فیله کمر', 'bend', 'nothing'],
      ['پول‌اور دمبل', 'lie', 'dumbbells'],
      ['کشش صورت با طناب', 'reach', 'cable'],
    ],
  },
  {
    name: 'پا و باسن',
    movements: [
      ['اسکوات هالتر', 'squat', 'barbell'],
      ['اسکوات جلو', 'squat', 'barbell'],
      ['اسکوات جام', 'squat', 'kettlebell'],
      ['پرس پا', 'sit', 'nothing'],
      ['لانج دمبل', 'lunge', 'dumbbells'],
      ['اسکوات بلغاری', 'lunge', 'dumbbells'],
      ['جلوپا دستگاه', 'sit', 'cable'],
      ['پشت‌پا خوابیده', 'lie', 'cable'],
      ['ددلیفت رومانیایی', 'bend', 'barbell'],
      ['هیپ تراست', 'lie', 'barbell'],
      ['ساق پا ایستاده', 'stand', 'dumbbells'],
    ],
  },
  {
    name: 'سرشانه',
    movements: [
      ['پرس سرشانه هالتر', 'overhead', 'barbell'],
      ['پرس سرشانه دمبل', 'overhead', 'dumbbells'],
      ['پرس آرنولدی', 'overhead', 'dumbbells'],
      ['نشر جانب دمبل', 'raise', 'dumbbells'],
      ['نشر جلو دمبل', 'reach', 'dumbbells'],
      ['نشر خم دمبل', 'row', 'dumbbells'],
      ['نشر جانب سیم‌کش', 'raise', 'cable'],
      ['کول هالتر', 'curl', 'barbell'],
      ['شراگ دمبل', 'stand', 'dumbbells'],
    ],
  },
  {
    name: 'بازو',
    movements: [
      ['جلوبازو هالتر', 'curl', 'barbell'],
      ['جلوبازو دمبل', 'curl', 'dumbbells'],
      ['جلوبازو چکشی', 'curl', 'dumbbells'],
      ['جلوبازو سیم‌کش', 'curl', 'cable'],
      ['پشت‌بازو سیم‌کش', 'curl', 'cable'],
      ['پشت‌بازو هالتر خوابیده', 'lie', 'barbell'],
      ['پشت‌بازو دمبل پشت سر', 'overhead', 'dumbbells'],
      ['دیپ نیمکت', 'sit', 'nothing'],
      ['ساعد هالتر', 'curl', 'barbell'],
    ],
  },
  {
    name: 'میان‌تنه',
    movements: [
      ['پلانک', 'plank', 'nothing'],
      ['پلانک پهلو', 'plank', 'nothing'],
      ['کرانچ', 'crunch', 'nothing'],
      ['کرانچ دوچرخه', 'crunch', 'nothing'],
      ['زیرشکم خلبانی', 'hang', 'nothing'],
      ['چرخش روسی', 'crunch', 'kettlebell'],
      ['کرانچ سیم‌کش', 'kneel', 'cable'],
      ['حشره مرده', 'crunch', 'nothing'],
      ['چرخ شکم', 'kneel', 'nothing'],
    ],
  },
  {
    name: 'هوازی و توان',
    movements: [
      ['برپی', 'jump', 'nothing'],
      ['طناب زدن', 'jump', 'nothing'],
      ['کوهنوردی', 'climb', 'nothing'],
      ['تاب کتل‌بل', 'bend', 'kettlebell'],
      ['پرش روی جعبه', 'jump', 'nothing'],
      ['دویدن', 'climb', 'nothing'],
      ['قایق‌زنی', 'sit', 'cable'],
    ],
  },
  {
    name: 'گرم‌کردن و کشش',
    movements: [
      ['چرخش بازو', 'raise', 'nothing'],
      ['گربه و گاو', 'kneel', 'nothing'],
      ['کشش همسترینگ', 'bend', 'nothing'],
      ['کشش چهارسر', 'stand', 'nothing'],
      ['کشش خم‌کننده ران', 'lunge', 'nothing'],
      ['کشش سینه', 'reach', 'nothing'],
    ],
  },
]
