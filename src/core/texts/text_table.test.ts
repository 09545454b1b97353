/*
 * Guards what the types cannot prove about the text table, and checks how Translate fills in a
 * text. Keys that are put together at run time reach the table as plain strings, so the rows in
 * joined spell out their parts and the first test looks up each combination. The other table tests
 * cover the codes of failures, the compile-time checks and the agreement between the two
 * languages. A new state or code that is appended to a prefix has to be added to joined by hand,
 * or its missing text goes unnoticed here.
 */
import { describe, expect, it } from 'vitest'
import { networkCodeKeys, serverCodeKeys } from '../errors/code_keys'
import { defineTexts } from './define_texts'
import { textTable as table } from './text_table'
import { Translate } from './translate'

/** Returns the placeholders that are replaced by values, without the nouns, which can differ between the languages. */
const placeholders = (text: string): string[] => (text.match(/\{\w+(:,)?\}/g) ?? []).sort()

/** Keys that the code composes at run time: a prefix, a name (of a state or a code) and an ending. */
const joined: readonly [prefix: string, names: string, endings?: string][] = [
  ['month.jalali.', 'farvardin ordibehesht khordad tir mordad shahrivar mehr aban azar dey bahman esfand'],
  [
    'month.gregorian.',
    'january february march april may june july august september october november december',
  ],
  ['label.gender_', 'unknown male female'],
  [
    'label.blood_type_',
    'a_positive a_negative b_positive b_negative ab_positive ab_negative o_positive o_negative',
  ],
  ['label.registration_', 'terms privacy'],
  ['profile_privacy.field_', 'fullName birthDate gender location height weight bloodType'],
  [
    'sports.privacy.',
    'headlineRestricted experienceRestricted honorsRestricted membershipDateRestricted ratingRestricted relationshipStatisticsRestricted relationshipDetailsRestricted',
  ],
  [
    'guide.',
    'home explore chats conversation profile profileInfo workspace settings security',
    '.title .description',
  ],
  [
    'guide.target.',
    'home.tabs home.menu explore.filters explore.display explore.person chats.create chats.connection chats.row conversation.profile conversation.security conversation.attach conversation.voice profile.avatar profile.username profile.info profileInfo.privacy profileInfo.form profileInfo.save workspace.categories workspace.conditions workspace.submit settings.language settings.notifications security.twoFactor security.backup security.devices',
  ],
  [
    'notifications.',
    'collaboration_requested collaboration_approved collaboration_rejected program_assigned app_update',
    '.title .body',
  ],
  ['help.value.', 'Suggestion Feedback Problem Complaint PersonalProfile SportsProfile Message'],
  ['help.value.', 'InappropriateProfileContent FakeIdentity Impersonation Fraud Spam BotOrSuspiciousAccount'],
  ['help.value.', 'MisleadingInformation FakeQualifications UnprofessionalBehavior InappropriateContent'],
  ['help.value.', 'Harassment Threat Other Voice Image Video Pending Reviewed Closed'],
  ['financial.kind.', 'TopUp Purchase VerificationFee Refund Withdrawal Sale'],
  ['financial.status.', 'Pending Completed Failed Cancelled RequiresReview Refunded'],
  ['financial.status.', 'Requested Approved Processing Paid Rejected DestinationViewed'],
  ['financial.status.', 'AwaitingPayment Checking NotMatched Expired RefundPending Verified Unverified'],
  ['financial.history.', 'Archived Changed'],
  ['commerce.payment.', 'pending awaitingGateway paid failed cancelled expired requiresReview unknown'],

  ['workout.dashboard.status.', 'NotStarted InProgress Incomplete Skipped Completed'],
  ['workout.details.action.', 'pause resume complete cancel'],
  ['workout.editor.', 'step_ title_ guide_title_ guide_body_', '0 1 2'],
  ['workout.editor.day_', '0 1 2 3 4 5 6'],
  ['workout.schedule.', 'flexible weekly interval rotating'],
  ['workout.session_status.', 'planned inprogress completed skipped incomplete'],
  ['workout.filter.', 'Succeeded PendingPayment Refunded Verifying Failed Cancelled Expired RequiresReview'],
  ['workout.media.phase.', 'preparing processing uploading attaching paused failed'],
  [
    'workout.samples.',
    'independent superset triset drop rest_pause mixed',
    '.title .summary .goal .explanation',
  ],
  ['workout.samples.group.', 'straight pyramid pair triple arms shoulders conditioning'],
  ['workout.samples.movement.', 'squat pushup row lunge calf curl press rope run'],
  [
    'workout.execution.warning.',
    'before_start after_end different_day different_order short_interval extra supervision_unknown supervision_unverified',
  ],
  [
    'workout.execution.warning.personal_',
    'self_assigned cancelled calendar_end target_reached relationship_ended coach_deleted athlete_deleted',
  ],
  [
    'workout.measurements.',
    'weightKg heightCm neckCm shoulderCm chestCm waistCm hipCm thighCm calfCm upperArmCm forearmCm bodyFatPercentage bmi',
  ],
  [
    'workout.measurements.guide.',
    'weightKg heightCm neckCm shoulderCm chestCm waistCm hipCm thighCm calfCm upperArmCm forearmCm bodyFatPercentage',
  ],
  [
    'workout.ai.error.',
    'size depth budget json object unknown required version schedule children text integer number movement enum target percentage stages input',
  ],
  [
    'workout.movement.',
    'attachment_count add_attachment attachments_empty attachment_size_hint add_image add_video delete_attachment_title delete_attachment_body',
  ],
  [
    'workout.measurements.media.',
    'attachment_count add_attachment attachments_empty attachment_size_hint add_image add_video delete_attachment_title delete_attachment_body',
  ],
]

describe('text table', () => {
  // Without this test a gap would show only on screen, since getByName returns the key itself when
  // there is no text.
  it('has a text for every key that is composed at run time', () => {
    // Combines each name with each ending: the nine names after 'guide.' with '.title
    // .description' give 18 keys, the first being guide.home.title. A row without endings gives
    // one key per name, such as label.gender_male. Names must be separated by exactly one space,
    // as a double space would produce a key without a name.
    const keys = joined.flatMap(([prefix, names, endings = '']) =>
      names.split(' ').flatMap((name) => endings.split(' ').map((ending) => prefix + name + ending)),
    )
    // Comparing the missing keys with an empty list, instead of counting them, makes a failure
    // print which ones lack a text.
    expect(keys.filter((key) => !(key in table))).toEqual([])
  })

  // Translate.explain passes no values, so a placeholder in such a text would reach the user with
  // its braces.
  it('has a text without placeholders for every code that a failure can have', () => {
    const keys = [...serverCodeKeys.values(), ...networkCodeKeys.values()]
    // The check for a missing row comes first because the second condition reads its Persian text.
    // English is left to the comparison of both languages below.
    expect(keys.filter((key) => !table[key] || placeholders(table[key][0]).length > 0)).toEqual([])
  })

  // The compiler does the checking here: an expect-error directive is itself an error when the
  // line after it compiles. It covers only that one line, so each statement has to stay on a
  // single line. When the test runs, the statements merely must not throw. The number has to be a
  // number because write returns a string before it looks at the notation, so a noun would be
  // replaced by "5" instead of "minutes".
  it('does not compile if a noun lacks its plural, or its number is a text', () => {
    // @ts-expect-error The plural is missing.
    defineTexts({ 'label.minutes_ago': ['{n} دقیقه پیش', '{n} {n:minute} ago'] })
    // @ts-expect-error Only a number can choose between singular and plural.
    new Translate('en').get('label.minutes_ago', { n: '5' })
  })

  // Nouns are left out of the comparison, so '{n} روز' and '{n} {n:day|days}' both count as a
  // single {n}. The grouped form {n:,} differs from {n}, and a placeholder used twice counts
  // twice.
  it('uses the same placeholders in both languages, with two exceptions', () => {
    const different = Object.entries(table).filter(
      ([, [persian, english]]) => placeholders(persian).join() !== placeholders(english).join(),
    )
    // The list must match exactly: a third key that differs fails the test, and so does one of
    // these two once its languages agree. Sorting keeps the result independent of the order in
    // which the table is put together.
    expect(different.map(([key]) => key).sort()).toEqual([
      'workout.member.coach_hint',
      'workout.member.encouragement',
    ])
  })
})

describe('translate', () => {
  // Zero takes the plural in English, hence "0 rows". The page 1403 stays ungrouped while 1250
  // gets a separator, as only the notation {n:,} asks for grouping. The name with {count} and $&
  // must come out unchanged: the replacement is a function, so $& has no special meaning, and
  // inserted values are not searched for placeholders again. The last two keys have no text of
  // their own and come back as they are, even toString, which objects inherit.
  it.each([
    ['fa', 'startup.failed', {}, 'تاورا راه‌اندازی نشد'],
    ['en', 'startup.failed', {}, 'Tavora could not start'],
    ['en', 'label.minutes_ago', { n: 1 }, '1 minute ago'],
    ['en', 'label.minutes_ago', { n: 5 }, '5 minutes ago'],
    ['en', 'workout.rows.summary', { sets: 1, rows: 0 }, '1 set · 0 rows'],
    ['fa', 'label.page_number', { page: 1403 }, 'صفحه ۱۴۰۳'],
    ['fa', 'label.results_count', { n: 1250 }, '۱٬۲۵۰ کاربر پیدا شد'],
    [
      'en',
      'workout.management.delete_body',
      { name: '{count} $& sets' },
      'Delete program «{count} $& sets»?',
    ],
    ['fa', 'financial.status.Unheard', {}, 'financial.status.Unheard'],
    ['fa', 'toString', {}, 'toString'],
  ] as const)('%s: the text of %s with %o is "%s"', (language, key, values, text) => {
    // Uses getByName because it accepts any string, including the keys without a text that the
    // typed get would refuse. As get passes its arguments on to it, both are covered.
    expect(new Translate(language).getByName(key, values)).toBe(text)
  })
})
