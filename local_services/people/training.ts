import { randomUUID } from 'node:crypto'
import type { Frame } from '../frame/service.ts'
import { type Assignment, assign, assignmentsIn } from '../services/fitness/assignment.ts'
import { bodyMeasurementsIn } from '../services/fitness/body_measurement.ts'
import { addDays, dayAt, weekdayOf } from '../services/fitness/calendar.ts'
import { MovementLibrary } from '../services/fitness/movement_library.ts'
import { tellOfProgram, tellOfRequest } from '../services/fitness/news.ts'
import { oneRepMaxesIn } from '../services/fitness/one_rep_max.ts'
import { addProgram, type Program } from '../services/fitness/program.ts'
import { stagesOf } from '../services/fitness/program_tree.ts'
import { runOf } from '../services/fitness/progress.ts'
import { beginRelationship, type RelationshipRequest, requestsIn } from '../services/fitness/relationship.ts'
import { runsIn } from '../services/fitness/run.ts'
import { introduce } from '../services/profiles.ts'
import { type Membership, membershipsOf, roles } from '../services/workspace/memberships.ts'
import { athlete, coach, friend } from './first_people.ts'
import * as plans from './first_programs.ts'
import { group, kilograms, program, reps, row, section, session, weekly } from './program_builder.ts'
import { bodybuilding, sports } from './sports.ts'

const { id: categoryId } = bodybuilding
const dayMilliseconds = 86_400_000

/** Two more athletes. `second` trains with the coach, and `third` has asked to. Nobody can sign in as them. */
const second = { id: '5f0c8a52-6d1e-4b7a-9c43-1a2b3c4d5e04', name: 'سارا مرادی' }
const third = { id: '5f0c8a52-6d1e-4b7a-9c43-1a2b3c4d5e05', name: 'کاوه نوری' }
/** A coach who has offered to train the athlete, although the athlete already has a coach. */
export const secondCoach = { id: '5f0c8a52-6d1e-4b7a-9c43-1a2b3c4d5e06', name: 'بهرام صالحی' }

/**
 * Creates the programs, results and relationships that exist from the start, and more data for new members and tests.
 */
export class Training {
  constructor(private readonly frame: Frame) {
    const begun = frame.state.table<boolean>('first_training')
    if (begun.has('begun')) return
    begun.set('begun', true)
    this.begin()
  }

  /** Mina (the friend) offers to coach new members, or asks new coaches for help. Strength athletes get a program. */
  welcome(userId: string, { sportId, role }: Membership) {
    const { state, now } = this.frame
    const welcomed = state.table<boolean>('welcomed_members')
    const name = `${userId}/${sportId}/${role}`
    if (welcomed.has(name) || userId === coach.id || userId === athlete.id) return
    welcomed.set(name, true)
    const isMember = role === roles.member
    this.ask({
      mentorId: isMember ? friend.id : userId,
      studentId: isMember ? userId : friend.id,
      categoryId: sportId,
      requesterId: friend.id,
      receiverId: userId,
    })
    const groupId = sports.find(({ id }) => id === sportId)?.group.id
    if (!isMember || groupId !== bodybuilding.group.id) return
    const content = program(new MovementLibrary(state, userId, groupId), plans.starter())
    const starter = addProgram(state, now(), { ownerId: userId, groupId }, content)
    this.give(starter, { athleteId: userId, categoryId: sportId }, this.today, addDays(this.today, 27))
  }

  /**
   * Gives the athlete a program with this many different weeks, and sessions of this length, for tests and benchmarks.
   * Sends no notification, because its banner could cover what the test taps next.
   */
  grow({ weeks = 1, sessionsPerWeek = 3, rows = 3, rounds = 3 }): Assignment {
    const names = this.library.movements.map(({ name }) => name)
    const sessions = Array.from({ length: weeks * sessionsPerWeek }, (_, index) => {
      const weekOffset = Math.floor(index / sessionsPerWeek)
      const inWeek = index % sessionsPerWeek
      const trained = Array.from({ length: rows }, (_, at) =>
        row(names[(index + at) % names.length] ?? '', reps(10), kilograms(20)),
      )
      return session(
        `هفته ${weekOffset + 1}، جلسه ${inWeek + 1}`,
        [section('اصلی', [group(trained, { rounds, rest: 60 })])],
        { weekOffset, dayOfWeek: weekdayOf(addDays(this.today, inWeek * 2)) },
      )
    })
    const name = `برنامه ${weeks} هفته‌ای`
    const written = this.write(() => ({ name, description: '', schedule: weekly(weeks), sessions }))
    return this.hand(written, { athleteId: athlete.id }, this.today)
  }

  /** Ends the user's memberships now, as if they had run out. */
  endMemberships(userId: string) {
    for (const membership of membershipsOf(this.frame, userId)) membership.periodEnd = this.frame.now()
  }

  /** Adds a category with this many movements to the coach's library. The last one of each page of 100 is a "Squat". */
  stock(name: string, movements: number) {
    const { library } = this
    const { id } = library.addCategory(name)
    for (let place = 1; place <= movements; place++) {
      const isLast = place % 100 === 0 || place === movements
      library.addMovement(id, isLast ? `Squat ${place}` : `Press ${place}`)
    }
  }

  private get today(): string {
    return dayAt(this.frame.now())
  }

  private get library(): MovementLibrary {
    return new MovementLibrary(this.frame.state, coach.id, bodybuilding.group.id)
  }

  private begin() {
    const { today } = this
    beginRelationship(this.frame.state, this.with(athlete.id), this.daysAgo(70))
    for (const person of [second, third]) this.moveIn(person, roles.member)
    beginRelationship(this.frame.state, this.with(second.id), this.daysAgo(40))
    this.ask({ ...this.with(third.id), requesterId: third.id, receiverId: coach.id })
    // The second coach also trains, as a member.
    this.moveIn(secondCoach, roles.member, roles.mentor)
    const offer = { mentorId: secondCoach.id, studentId: athlete.id, categoryId }
    this.ask({ ...offer, requesterId: secondCoach.id, receiverId: athlete.id })

    // The program has three sessions a week, and today is the last one of the third week.
    const startDate = addDays(today, -18)
    const strength = this.write(() => plans.strength([startDate, addDays(startDate, 2), today]))
    const trained = this.give(strength, { athleteId: athlete.id }, startDate)
    this.train(trained)
    const home = this.write(plans.atHome)
    this.give(home, { athleteId: second.id }, addDays(today, -10), addDays(today, 3))
    const paid = this.give(this.write(plans.rotation), { athleteId: athlete.id }, today)
    Object.assign(paid, { amount: 450_000, orderId: randomUUID() })
    this.write(plans.lastYear).isArchived = true
    this.measure()
  }

  private daysAgo(days: number): number {
    return this.frame.now() - days * dayMilliseconds
  }

  private with(studentId: string) {
    return { mentorId: coach.id, studentId, categoryId }
  }

  private ask(
    request: Pick<RelationshipRequest, 'requesterId' | 'receiverId' | keyof ReturnType<Training['with']>>,
  ) {
    const id = randomUUID()
    const requestedAt = this.frame.now()
    const asked: RelationshipRequest = { ...request, id, status: 'Pending', requestedAt, settledAt: null }
    requestsIn(this.frame.state).set(id, asked)
    tellOfRequest(this.frame, asked)
  }

  private moveIn({ id, name }: typeof second, ...as: Membership['role'][]) {
    const { accounts, state, now } = this.frame
    accounts.create('', id)
    introduce(state, id, { name, userName: null, bio: null }, now())
    const period = { activatedAt: this.daysAgo(50), periodEnd: this.daysAgo(-300) }
    membershipsOf(this.frame, id).push(...as.map((role) => ({ sportId: categoryId, role, ...period })))
  }

  private write(plan: () => Parameters<typeof program>[1]): Program {
    const { state, now } = this.frame
    const owner = { ownerId: coach.id, groupId: bodybuilding.group.id }
    return addProgram(state, now(), owner, program(this.library, plan()))
  }

  private give(...what: Parameters<Training['hand']>): Assignment {
    const assignment = this.hand(...what)
    tellOfProgram(this.frame, assignment)
    return assignment
  }

  private hand(
    written: Program,
    to: { athleteId: string; categoryId?: string },
    startDate: string,
    chosenEndDate: string | null = null,
  ): Assignment {
    const { name } = written
    const createdAt = Math.min(this.frame.now(), Date.parse(startDate))
    const terms = { categoryId, ...to, name, amount: 0, startDate, chosenEndDate, createdAt }
    const assignment = assign(written, terms)
    assignmentsIn(this.frame.state).set(assignment.id, assignment)
    return assignment
  }

  /** Records all sessions up to yesterday as trained, one of them only halfway. */
  private train(assignment: Assignment) {
    const { state } = this.frame
    const days = [0, 2, 4, 7, 9, 11, 14, 16]
    for (const [index, after] of days.entries()) {
      const trained = assignment.sessions[index % 3]
      if (!trained) throw new Error('The strength program has three sessions')
      const totalStages = stagesOf(trained)
      const isShort = index === 4
      const start = new Date(`${addDays(assignment.startDate, after)}T18:00:00`).getTime()
      const run = runOf(state, assignment, trained.id, {
        id: randomUUID(),
        recordedByUserId: assignment.athleteId,
        completedStages: isShort ? Math.floor(totalStages / 2) : totalStages,
        totalStages,
        startedAtUtc: new Date(start).toISOString(),
        completedAtUtc: new Date(start + (isShort ? 25 : 55) * 60_000).toISOString(),
        notes: isShort ? 'باید زودتر می‌رفتم.' : null,
      })
      runsIn(state).set(run.id, run)
    }
  }

  /** Adds the athlete's body measurements and one-rep maxima of half a year. */
  private measure() {
    const { state, now } = this.frame
    for (let week = 26; week >= 0; week -= 2) {
      const done = (26 - week) / 26
      const round = (value: number) => Math.round(value * 10) / 10
      const id = randomUUID()
      bodyMeasurementsIn(state).set(id, {
        id,
        athleteId: athlete.id,
        categoryId,
        // Leaves today free for a test's measurement, and yesterday as well, which may be the client's today.
        date: addDays(this.today, -7 * week - 2),
        weightKg: round(84 - 5 * done + Math.sin(week)),
        heightCm: 181,
        waistCm: round(93 - 7 * done),
        chestCm: round(101 + 3 * done),
        upperArmCm: round(34 + 2 * done),
        thighCm: round(57 + 2 * done),
        bodyFatPercentage: round(22 - 5 * done),
        attachments: [],
      })
    }
    const maxima = { 'پرس سینه هالتر': 70, 'اسکوات هالتر': 95, ددلیفت: 110, 'پرس سرشانه هالتر': 42.5 }
    for (const [name, first] of Object.entries(maxima)) {
      const movementId = this.library.movements.find((movement) => movement.name === name)?.id ?? ''
      for (const [index, weeksAgo] of [24, 14, 4].entries()) {
        const id = randomUUID()
        oneRepMaxesIn(state).set(id, {
          id,
          athleteId: athlete.id,
          categoryId,
          movementId,
          valueKg: first + 7.5 * index,
          measuredAtUtc: new Date(now() - weeksAgo * 7 * dayMilliseconds).toISOString(),
          source: index === 0 ? 'athlete_reported' : 'coach_reported',
        })
      }
    }
  }
}
