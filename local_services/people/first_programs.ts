/*
 * Holds ready-made training programs as nested plain data: rows of exercises form groups, groups
 * form sections, and sections form sessions under one schedule. Each program is a function, so
 * every call builds new objects, and a caller that changes one result does not change the next.
 * Only the program with fixed training days that depend on dates takes an argument; the others are
 * the same at each call.
 */
import { weekdayOf } from '../services/fitness/calendar.ts'
import {
  asManyAsPossible,
  between,
  flexible,
  group,
  kilograms,
  meters,
  ownWeight,
  percent,
  reps,
  rotating,
  row,
  seconds,
  section,
  session,
  weekly,
} from './program_builder.ts'

/**
 * A function and not a constant, so that the three sessions that begin with it do not share one
 * section object.
 */
const warmUp = () =>
  section(
    'گرم‌کردن',
    [group([row('طناب زدن', seconds(60)), row('چرخش بازو', reps(15))], { rounds: 2, rest: 20 })],
    60,
  )

/** A program with three sessions a week, on the weekdays of these dates. */
export const strength = (days: string[]) => {
  // Turns the date at this position into the option that ties a session to a weekday. Three dates
  // are needed, in the order of the sessions: the first for chest and back, the second for legs,
  // the third for shoulders and arms. For a missing date, an empty string goes to `weekdayOf`.
  const on = (index: number) => ({ dayOfWeek: weekdayOf(days[index] ?? '') })
  // Rows in one group are done in turn within each round, so the first superset of 3 rounds with
  // two rows makes 6 sets. The drop set instead repeats one movement in three rows, at 12, 8 and 5
  // kilograms, and passes neither rounds nor rest, which leaves both to the defaults of `group`.
  return {
    name: 'قدرت، سه روز در هفته',
    description: 'هشت هفته برای قوی‌تر شدن در حرکت‌های اصلی.',
    schedule: weekly(8),
    sessions: [
      session(
        'سینه و پشت',
        [
          warmUp(),
          section('اصلی', [
            group([row('پرس سینه هالتر', reps(5), percent(80), { effort: 8 })], { rounds: 4, rest: 150 }),
            group(
              [
                row('پرس بالاسینه دمبل', between(8, 10), kilograms(22)),
                row('زیربغل دمبل تک‌دست', between(8, 10), kilograms(26)),
              ],
              { name: 'سوپرست', rounds: 3, rest: 90 },
            ),
          ]),
          section('پایان', [group([row('پلانک', seconds(45))], { rounds: 3, rest: 30 })]),
        ],
        on(0),
      ),
      session(
        'پا',
        [
          warmUp(),
          section('اصلی', [
            group([row('اسکوات هالتر', reps(5), percent(77.5), { notes: 'پایین، یک ثانیه مکث کن.' })], {
              rounds: 4,
              rest: 180,
            }),
            group([row('ددلیفت رومانیایی', reps(8), percent(60))], { rounds: 3, rest: 120 }),
            group([row('ساق پا ایستاده', reps(15), kilograms(30))], { rounds: 3, rest: 45 }),
          ]),
        ],
        on(1),
      ),
      session(
        'سرشانه و بازو',
        [
          warmUp(),
          section('اصلی', [
            group([row('پرس سرشانه هالتر', reps(6), percent(75))], { rounds: 3, rest: 120 }),
            group(
              [row('جلوبازو هالتر', reps(10), kilograms(25)), row('پشت‌بازو سیم‌کش', reps(12), kilograms(20))],
              { name: 'سوپرست', rounds: 3, rest: 60 },
            ),
            group(
              [
                row('نشر جانب دمبل', reps(10), kilograms(12)),
                row('نشر جانب دمبل', reps(10), kilograms(8)),
                row('نشر جانب دمبل', asManyAsPossible, kilograms(5), { notes: 'تا ناتوانی' }),
              ],
              { name: 'دراپ‌ست' },
            ),
          ]),
        ],
        on(2),
      ),
    ],
  }
}

/**
 * Its sessions name no weekday, since the user chooses when to train. The circuit puts four
 * exercises in one group: 3 rounds make 12 sets, with the rest of 90 given for the group and not
 * for each row. The lunge keeps the name of its dumbbell movement, so its note has to say that no
 * dumbbells are used.
 */
export const atHome = () => ({
  name: 'تمرین خانگی بدون وسیله',
  description: 'هر وقت فرصت داشتی؛ سه بار در هفته خوب است.',
  schedule: flexible,
  sessions: [
    session('تمام بدن', [
      section('دایره', [
        group(
          [
            row('شنا سوئدی', asManyAsPossible, ownWeight),
            row('لانج دمبل', reps(12), ownWeight, { notes: 'هر پا شش بار، بدون دمبل' }),
            row('پلانک', seconds(40)),
            row('برپی', reps(8), ownWeight, { effort: 8 }),
          ],
          { rounds: 3, rest: 90 },
        ),
      ]),
    ]),
    session('میان‌تنه', [
      section('اصلی', [
        group([row('کرانچ دوچرخه', reps(20)), row('حشره مرده', reps(12))], { rounds: 3, rest: 45 }),
      ]),
    ]),
  ],
})

/**
 * The order of the sessions matters here: as the description tells the user, each workout is
 * simply the next one, on whatever day it falls. So no session names a weekday.
 */
export const rotation = () => ({
  name: 'چرخش بالاتنه و پایین‌تنه',
  description: 'هر بار جلسه بعدی، هر روزی که بود.',
  schedule: rotating(12),
  sessions: [
    session('بالاتنه', [
      section('اصلی', [
        group([row('بارفیکس', between(5, 8), ownWeight)], { rounds: 4, rest: 120 }),
        group([row('پرس سینه دمبل', reps(10), kilograms(24))], { rounds: 4, rest: 90 }),
      ]),
    ]),
    session('پایین‌تنه', [
      section('اصلی', [
        group([row('اسکوات جلو', reps(6), kilograms(60))], { rounds: 4, rest: 150 }),
        group([row('هیپ تراست', reps(10), kilograms(80))], { rounds: 3, rest: 90 }),
      ]),
    ]),
  ],
})

/**
 * Sets its weekday directly, and not from a date as `strength` does. Nothing in the object places
 * it in the past: only the name speaks of last winter, so the dates have to come from whoever uses
 * it.
 */
export const lastYear = () => ({
  name: 'آمادگی زمستان گذشته',
  description: '',
  schedule: weekly(4),
  sessions: [
    session('دو و قدرت', [section('اصلی', [group([row('دویدن', meters(3000))])])], { dayOfWeek: 7 }),
  ],
})

/**
 * Each group has a single row, so all 3 rounds of one exercise are finished before the next
 * begins, 9 sets in all. Putting the rows into one group would turn this into a circuit.
 */
export const starter = () => ({
  name: 'شروع',
  description: 'چهار هفته برای آشنا شدن با حرکت‌ها.',
  schedule: flexible,
  sessions: [
    session('اولین تمرین', [
      section('اصلی', [
        group([row('اسکوات جام', reps(10), kilograms(8))], { rounds: 3, rest: 60 }),
        group([row('شنا سوئدی', reps(8), ownWeight)], { rounds: 3, rest: 60 }),
        group([row('پلانک', seconds(30))], { rounds: 3, rest: 30 }),
      ]),
    ]),
  ],
})
