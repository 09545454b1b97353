/*
 * Runs the fitness services end to end: each test starts fresh local services, signs people in by
 * mobile number and talks to the services over HTTP, as an app would. The tests build on the data
 * that the services start with, so the expected counts change when that data does. The clock of
 * the services is noon of the current day plus a number of milliseconds that a test can raise to
 * let time pass. Within a test the order of the steps matters, because later expectations rest on
 * what earlier requests have stored.
 */
import { randomUUID } from 'node:crypto'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { athlete, coach, friend } from '../../people/first_people.ts'
import { bodybuilding } from '../../people/sports.ts'
import { type RunningLocalServices, startLocalServices } from '../../start_local_services.ts'
import { TestClient } from '../../test_client.ts'
import { addDays, dayAt } from './calendar.ts'

const base = '/fitness/api/v1'
const category = `categoryId=${bodybuilding.id}`
const group = `groupId=${bodybuilding.group.id}`

/** At noon, no test can run into the next day. */
const noon = new Date().setHours(12, 0, 0, 0)
const hour = 3_600_000

let running: RunningLocalServices
/**
 * Milliseconds added to the clock of the running services. The clock function reads this variable
 * at every call, so an assignment in the middle of a test takes effect at once.
 */
let waited: number

beforeEach(async () => {
  // Reset before the start, so that time which passed in one test does not carry over into the
  // next.
  waited = 0
  running = await startLocalServices({ now: () => noon + waited, print: () => undefined })
})

afterEach(() => running.close())

/**
 * Each call makes a client of its own, so several people can be signed in side by side in one
 * test. Here ask gives the whole answer with its status, while get gives just the body and is
 * meant for requests that are expected to succeed.
 */
const signIn = async ({ mobile }: { mobile: string }) => {
  const client = new TestClient(running)
  await client.verify(mobile)
  const ask = (method: string, path: string, body?: unknown) => client.request(method, base + path, body)
  return { client, ask, get: async (path: string) => (await ask('GET', path)).body }
}

/** Returns the value at this path of an answer. */
const at = (value: unknown, ...path: (string | number)[]): unknown =>
  path.reduce((inner, key) => Reflect.get(Object(inner), key), value)

test('Athletes can train what is due today, and a result that is reported twice counts once', async () => {
  const phone = await signIn(athlete)
  const list = await phone.get(
    `/Workouts/assignments?athleteId=${athlete.id}&${category}&status=active&page=1&pageSize=20`,
  )
  // Later paths extend this one, so the session and its reports belong to the first active
  // assignment in the list.
  const assignment = `/Workouts/assignments/${at(list, 'items', 0, 'id')}`
  const progress = await phone.get(`${assignment}/progress`)
  expect(progress).toMatchObject({ currentWeek: 3, targetSessions: 24, endedTargetSessions: 8 })

  // The session comes from the progress answer and is not picked by the test, so it is the one
  // that the service itself considers next.
  const session = `${assignment}/sessions/${progress.nextSessionId}`
  expect(await phone.get(`${session}/start-preview`)).toMatchObject({ warnings: [], ordinal: 3 })

  const report = {
    completedStages: 12,
    totalStages: 12,
    startedAtUtc: new Date(noon - hour).toISOString(),
    completedAtUtc: new Date(noon).toISOString(),
    notes: null,
  }
  // The random id in the path identifies the report. All three PUT requests below use it, so the
  // refused attempt must not use the id up.
  const path = `${session}/reports/${randomUUID()}`
  expect(await phone.ask('PUT', path, report)).toMatchObject({ status: 400 })
  // A report with 12 of 12 stages is refused although it is consistent in itself, and one with 16
  // of 16 is accepted. The total is thus checked against the session and not simply taken from the
  // client.
  const whole = { ...report, completedStages: 16, totalStages: 16 }
  const answer = await phone.ask('PUT', path, whole)
  expect(answer).toMatchObject({ status: 200, body: { status: 'Completed', executionOrdinal: 3 } })
  // Sending the same report again must give an equal answer and have no further effect: the ended
  // sessions go from 8 to 9 and not to 10, and the next ordinal is 4 and not 5.
  expect(await phone.ask('PUT', path, whole)).toEqual(answer)
  expect(await phone.get(`${assignment}/progress`)).toMatchObject({ endedTargetSessions: 9 })
  expect(await phone.get(`${session}/start-preview`)).toMatchObject({ ordinal: 4 })
})

test('Coaches can write a program and change only its latest version, and a repeated assignment counts once', async () => {
  const phone = await signIn(coach)
  const library = await phone.get(
    `/Workouts/programs/assignable?${group}&pageSize=20&allPrograms=true&archived=false&query=`,
  )
  expect(library.items).toHaveLength(3)
  const known = await phone.get(`/Workouts/programs/${at(library, 'items', 0, 'id')}`)
  // Borrowed from the first program in the library, so that the new program refers to a movement
  // that exists. The path walks down to the first row of the first set.
  const movementId = at(known, 'sessions', 0, 'sections', 0, 'blocks', 0, 'sets', 0, 'rows', 0, 'movementId')
  const row = {
    orderIndex: 0,
    movementId,
    targetType: 'reps',
    targetValue: 10,
    targetRepMin: null,
    targetRepMax: null,
    loadType: 'none',
    loadValue: null,
    targetRpe: null,
    targetRir: null,
    restSeconds: 60,
    notes: null,
  }
  const block = {
    orderIndex: 0,
    name: null,
    roundsCount: 3,
    restAfterRoundSeconds: 0,
    restAfterGroupSeconds: 0,
    sets: [{ orderIndex: 0, rows: [row] }],
  }
  const session = {
    name: 'یک',
    orderIndex: 0,
    weekOffset: 0,
    dayOfWeek: null,
    scheduleType: 'Rotating',
    intervalDays: null,
    sections: [{ name: 'اصلی', orderIndex: 0, restAfterSectionSeconds: 0, blocks: [block] }],
  }
  // Leaves out the group, because both creating and changing a program start from this content:
  // the first adds groupId, the second adds version.
  const content = {
    name: 'تازه',
    description: null,
    sessions: [session],
    status: 'Active',
    scheduleType: 'Rotating',
    intervalDays: null,
    weeklyDays: null,
    repeatWeeks: null,
    rotationCount: 6,
  }

  // The id of the category in place of that of the group has to be refused, even though both
  // belong to the same sport.
  const inCategory = { ...content, groupId: bodybuilding.id }
  expect(await phone.ask('POST', '/Workouts/programs', inCategory)).toMatchObject({
    body: { code: 'workspace.invalid_group' },
  })
  const { body: written } = await phone.ask('POST', '/Workouts/programs', {
    ...content,
    groupId: bodybuilding.group.id,
  })
  const path = `/Workouts/programs/${written.id}`
  // Carries the version from the creation. The first PUT succeeds and makes that version outdated,
  // so the identical second PUT gets 409 instead of overwriting.
  const changed = { ...content, version: written.version, name: 'تازه‌تر' }
  expect(await phone.ask('PUT', path, changed)).toMatchObject({ status: 200, body: { name: 'تازه‌تر' } })
  expect(await phone.ask('PUT', path, changed)).toMatchObject({
    status: 409,
    body: { code: 'CONCURRENT_UPDATE' },
  })

  // Starting 48 hours after noon puts the date in the future in any time zone, although
  // toISOString gives the day in UTC. At UTC+14, noon is 22:00 UTC of the day before, and 48 hours
  // later it is still tomorrow's date. That is why the status below is Scheduled.
  const order = {
    programId: written.id,
    athleteId: athlete.id,
    categoryId: bodybuilding.id,
    name: 'تازه‌تر',
    startDate: new Date(noon + 48 * hour).toISOString().slice(0, 10),
    amount: 0,
    priceConfirmed: true,
    freeConfirmed: true,
    idempotencyKey: randomUUID(),
  }
  const given = await phone.ask('POST', '/Workouts/assignments', order)
  expect(given).toMatchObject({ status: 200, body: { status: 'Scheduled', canManage: true } })
  // The same idempotencyKey is sent twice. The second answer equals the first, and the program
  // ends up with one recipient and an assignmentCount of 1.
  expect(await phone.ask('POST', '/Workouts/assignments', order)).toEqual(given)
  expect(await phone.get(`${path}/recipients?page=1&${category}`)).toHaveLength(1)
  // Once assigned, the program reports itself as locked.
  expect(await phone.get(path)).toMatchObject({ isLocked: true, assignmentCount: 1 })
})

test('Movements in use cannot be deleted, and athletes can see the pictures of those that they train', async () => {
  const [coachPhone, athletePhone] = [await signIn(coach), await signIn(athlete)]
  const categories = await coachPhone.get(`/Workouts/movement-categories?${group}`)
  expect(categories).toHaveLength(8)
  const inCategory = `movementCategoryId=${at(categories, 0, 'id')}`
  const { items } = await coachPhone.get(`/Workouts/movements?${group}&${inCategory}&page=1&pageSize=100`)
  expect(items).toHaveLength(9)

  // The test relies on the order of the nine movements: the first is in use and gets 409, while
  // the last is not and can be deleted.
  const used = `/Workouts/movements/${at(items, 0, 'id')}?${group}`
  expect(await coachPhone.ask('DELETE', used)).toMatchObject({ status: 409 })
  const unused = `/Workouts/movements/${at(items, 8, 'id')}?${group}`
  expect(await coachPhone.ask('DELETE', unused)).toMatchObject({ status: 204 })
  // The leading space is deliberate: a name that differs from an existing one by just that space
  // still counts as a duplicate. It is taken from the second movement, which the deletion above
  // has left in place.
  const again = { groupId: bodybuilding.group.id, name: ` ${at(items, 1, 'name')}` }
  expect(
    await coachPhone.ask('POST', '/Workouts/movements', {
      ...again,
      movementCategoryId: at(categories, 0, 'id'),
    }),
  ).toMatchObject({ body: { code: 'workout.movement.duplicate' } })

  const picture = at(items, 0, 'attachments', 0)
  const path = `${running.origin}/file/api/Files/GetFileMetadata/${at(picture, 'fileId')}`
  // The athlete's sign-in alone is not enough for the file, as the 403 below shows. This separate
  // token goes into the file_access_token header next to the usual authorization.
  const { token } = await athletePhone.get(`/Workouts/movement-attachments/${at(picture, 'id')}/access-token`)
  const authorization = `Bearer ${athletePhone.client.accessToken}`
  expect((await fetch(path, { headers: { authorization } })).status).toBe(403)
  const metadata = await fetch(path, { headers: { authorization, file_access_token: String(token) } })
  // The download address from the metadata is fetched without any headers, so it has to work by
  // itself.
  const file = await fetch(String(at(await metadata.json(), 'downloadUrl')))
  // Two bytes are enough here: 0xff 0xd8 open every JPEG file, so an error page or an empty answer
  // would fail.
  expect(new Uint8Array(await file.arrayBuffer()).subarray(0, 2)).toEqual(new Uint8Array([0xff, 0xd8]))
})

test('A program with a price can be trained once it is paid, and both dashboards show what is due today', async () => {
  const [coachPhone, athletePhone] = [await signIn(coach), await signIn(athlete)]
  const today = `${category}&referenceDate=${dayAt(noon)}`
  const memberHome = `/Workouts/member-dashboard/summary?${today}&includeNextSession=false&includeTodaySession=true`
  expect(await athletePhone.get(memberHome)).toMatchObject({
    activeAssignmentCount: 1,
    executionCount: 8,
    completedSessionCount: 7,
    todaySessionCount: 1,
    todayCompletedCount: 0,
    pendingOrderCount: 1,
    todaySession: { statusRank: 0, assignmentStatus: 'Active' },
  })
  const coachHome = `/Workouts/mentor-dashboard/summary?${today}`
  // Taken before the payment, for comparison with the end of the test: one order moves from
  // awaiting payment to active, so 2 and 1 become 3 and 0.
  expect(await coachPhone.get(coachHome)).toMatchObject({
    activeAthletes: 2,
    activeOnlyAssignments: 2,
    activePrograms: 3,
    expiringAssignments: 1,
    todaySessions: 1,
    awaitingPaymentOrders: 1,
  })

  const orders = await athletePhone.get(`/Workouts/orders/page?scope=member&pageSize=20&${category}`)
  const order = at(orders, 'items', 0)
  expect(order).toMatchObject({ amount: 450_000, canPay: true, canCancel: true })
  // Paying takes three steps that build on each other: the order yields an intent, the wallet
  // turns the intent into a payment, and a POST to the address of that payment completes it.
  const intent = await athletePhone.ask('POST', `/Workouts/orders/${at(order, 'id')}/payment-intent`)
  const payment = await athletePhone.client.request('POST', '/wallet/api/v1/Payments', {
    idempotencyKey: randomUUID(),
    paymentIntent: intent.body.paymentIntent,
    checkoutContext: {
      platform: 'Android',
      installation: {
        installationId: randomUUID(),
        clientApp: 'test',
        platform: 'android',
        deviceName: 'Test',
        osVersion: '14',
      },
      bazaarAvailability: 'NotChecked',
      requestFallback: false,
    },
  })
  const inAssignment = `/Workouts/assignments?athleteId=${athlete.id}&${category}&page=1&pageSize=20`
  // The id has to be read before paying, because the list is filtered by pendingPayment and the
  // assignment is Active afterwards.
  const bought = at(await athletePhone.get(`${inAssignment}&status=pendingPayment`), 'items', 0, 'id')
  // Until it is paid, the assignment can be opened but shows no sessions; after the payment the
  // same request returns two.
  expect(await athletePhone.get(`/Workouts/assignments/${bought}`)).toMatchObject({ sessions: [] })
  // With redirect set to manual, fetch does not follow where the payment page leads, which the
  // test has no use for.
  await fetch(`${payment.body.redirectUrl}/pay`, { method: 'POST', redirect: 'manual' })
  const paid = await athletePhone.get(`/Workouts/assignments/${bought}`)
  expect(paid).toMatchObject({ status: 'Active', canExecute: true })
  expect(paid.sessions).toHaveLength(2)
  expect(await coachPhone.get(coachHome)).toMatchObject({
    activeOnlyAssignments: 3,
    awaitingPaymentOrders: 0,
  })
})

test('Athletes can record one body measurement a day, which only they and their coaches can see', async () => {
  const [coachPhone, athletePhone] = [await signIn(coach), await signIn(athlete)]
  // Signed in but not one of the people that the test knows from the start data, and therefore
  // refused with 403 below.
  const stranger = await signIn({ mobile: '+989121112233' })
  const measurements = '/Workouts/body-measurements'
  const ofAthlete = `${category}&athleteId=${athlete.id}`
  const given = { categoryId: bodybuilding.id, date: dayAt(noon), weightKg: 79.5 }
  const created = await athletePhone.ask('POST', measurements, given)
  expect(created.status).toBe(200)
  // Same athlete and same date, so the second request is refused and the list below holds 15
  // entries, not 16.
  expect(await athletePhone.ask('POST', measurements, given)).toMatchObject({
    body: { code: 'BODY_MEASUREMENT_DATE_EXISTS' },
  })

  const list = await coachPhone.get(`${measurements}?${ofAthlete}&pageSize=20`)
  expect(list).toMatchObject({ items: { length: 15 }, hasMore: false })
  // Matching by the keys 0 and 1 checks single entries of the array. The measurement of today
  // comes first, so the order is newest first.
  expect(list).toMatchObject({ items: { 0: { weightKg: 79.5 }, 1: { bmi: 24.1 } } })
  expect(await stranger.ask('GET', `${measurements}?${ofAthlete}&pageSize=20`)).toMatchObject({ status: 403 })
  const range = `from=${addDays(dayAt(noon), -190)}&to=${dayAt(noon)}`
  const progress = await coachPhone.get(`${measurements}/progress?${ofAthlete}&metric=waistCm&${range}`)
  // The change is the last value minus the first: 86 - 93 = -7, negative because the waist has
  // become smaller.
  expect(progress).toMatchObject({ first: { value: 93 }, last: { value: 86 }, change: -7, bucketDays: 4 })

  const strength = '/Workouts/one-rep-maxes'
  const { items } = await coachPhone.get(`${strength}/movements?${ofAthlete}&page=1&pageSize=100`)
  const movementId = at(items, 0, 'movementId')
  expect(items).toMatchObject({ 0: { latestValueKg: 85 } })
  const record = {
    valueKg: 90,
    movementId,
    measuredAtUtc: new Date(noon).toISOString(),
    categoryId: bodybuilding.id,
    athleteId: '00000000-0000-0000-0000-000000000000',
    source: 'athlete_reported',
  }
  expect(await athletePhone.ask('POST', strength, record)).toMatchObject({ status: 200 })
  // The new record of 90 kg stands first in the history, ahead of the 85 kg that was the latest
  // value before. The coach reads what the athlete has written.
  expect(
    await coachPhone.get(`${strength}/movements/${movementId}/history?${ofAthlete}&pageSize=20`),
  ).toMatchObject({ items: { length: 4, 0: { valueKg: 90, source: 'athlete_reported' } } })
})

test('Coaches and athletes can start and stop working together, and hide information from everybody else', async () => {
  const [coachPhone, athletePhone] = [await signIn(coach), await signIn(athlete)]
  const requests = '/sports/relationship-requests'
  const page = `${category}&page=1&pageSize=20`
  const incoming = await coachPhone.get(
    `${requests}?${page}&incomingOnly=true&outgoingOnly=false&role=mentor`,
  )
  expect(incoming).toMatchObject({ length: 1, 0: { requesterName: 'کاوه نوری', status: 'Pending' } })
  const asked = `${requests}/${at(incoming, 0, 'id')}`
  expect(await coachPhone.get(`${asked}/acceptance-status`)).toMatchObject({ canAccept: true })
  // A request addressed to the coach cannot be accepted by the athlete. This comes before the
  // coach accepts, so the request is still pending when it is refused.
  expect(await athletePhone.ask('POST', `${asked}/accept`)).toMatchObject({ status: 403 })
  expect(await coachPhone.ask('POST', `${asked}/accept`)).toMatchObject({ status: 200 })
  expect(await coachPhone.get(`/sports/athletes/page?${category}&pageSize=20`)).toMatchObject({
    items: { length: 3, 0: { nickname: 'کاوه نوری' } },
  })

  // The athlete has to leave the present coach before another one can accept.
  const wish = { targetUserId: friend.id, categoryId: bodybuilding.id, targetRole: 'mentor', message: null }
  const { body: request } = await athletePhone.ask('POST', requests, wish)
  // Asking again with the same wish returns the id of the open request instead of creating a
  // second one.
  expect(await athletePhone.ask('POST', requests, wish)).toMatchObject({ body: { id: request.id } })
  expect(await athletePhone.get(`${requests}/${request.id}/acceptance-status`)).toMatchObject({
    currentMentorId: coach.id,
    canAccept: false,
  })
  const profileOf = async ({ id }: { id: string }) =>
    (
      await athletePhone.client.request(
        'GET',
        `/sports-aggregate/api/v1/sports-workspaces/${id}/${bodybuilding.id}`,
      )
    ).body
  const known = await profileOf(coach)
  expect(known).toMatchObject({
    sports: { mentor: { headline: 'قدرت، با حرکت درست' }, relationships: { coaching: { status: 'active' } } },
  })
  // Read from the profile while the coaching is still active, since ending it needs the id of the
  // relationship.
  const relationshipId = at(known, 'sports', 'relationships', 'coaching', 'relationshipId')
  await athletePhone.ask('POST', `/sports/relationships/${relationshipId}/end`)
  // Nobody calls accept for this request. With the former coaching ended, the clock moves on by
  // five seconds, and the next look at the friend's profile finds the relationship active.
  waited = 5000
  expect(await profileOf(friend)).toMatchObject({
    sports: { relationships: { coaching: { status: 'active' } } },
  })

  const side = `/sports/profiles/me/${bodybuilding.id}/mentor/privacy`
  // Starts from the present settings, because the service reads the full set of fields and not a
  // single one.
  const privacy = { ...(await coachPhone.get(side)), headlineRestricted: true }
  expect(await coachPhone.ask('PUT', side, privacy)).toMatchObject({ body: privacy })
  const rating = `/sports/profiles/${coach.id}/${bodybuilding.id}/mentor/my-rating`
  // The rating comes after the coaching has ended, so it also shows that former athletes may rate.
  expect(await athletePhone.ask('PUT', rating, { score: 5 })).toMatchObject({ body: { score: 5 } })
  // The athlete now sees null for the headline that was readable earlier in this test, and the
  // ended coaching is counted as one former relationship.
  expect(await profileOf(coach)).toMatchObject({
    sports: { mentor: { headline: null, information: { ratingStatus: 'insufficient', formerCount: 1 } } },
  })
})
