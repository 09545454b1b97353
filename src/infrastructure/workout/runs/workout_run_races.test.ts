import { expect, it } from 'vitest'
import { AccountContext } from '@/core/context/account_context'
import { DefaultGuard } from '@/core/errors/default_guard'
import { type Result, valueOr } from '@/core/errors/result'
import type { JsonRecord } from '@/core/json/json_reader'
import type { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { MortalApplication } from '@/infrastructure/database/test/mortal_application'
import { playStories, type Random } from '@/infrastructure/database/test/random_from'
import { Transactions } from '@/platform/database/transactions'
import { StoredAnswers } from '../offline/stored_answers'
import { documentKeys, WorkoutDocumentDao } from '../offline/workout_document_dao'
import { CountingService } from './test/counting_service'
import { WorkoutRunRepositoryImpl } from './workout_run_repository_impl'

const accountId = 'me'
const stages = 4
const rows = [{ id: 'r1', movementId: 'squat' }]
const assignment = {
  canExecute: true,
  sessions: [{ id: 'legs', sections: [{ blocks: [{ roundsCount: stages, sets: [{ rows }] }] }] }],
}

/** What a window of the application shows. The athlete confirms the stage that they see there. */
interface Screen {
  runId: string
  completed: number
}

interface Phone {
  application: MortalApplication<WorkoutRunRepository>
  screens: (Screen | null)[]
  /** The run that the athlete has begun on this phone, and has not tried to finish yet. */
  unfinished: string | null
  /** Stores a new answer of the service about the program. A program that is not paid has no sessions. */
  receive: (answer: JsonRecord) => Promise<void>
  hasProgram: boolean
}

/** Simulates an athlete with two phones, each with two windows: plays random events, and checks the runs after each. */
class Story {
  /** The names of all events so far, which a failed test reports. */
  readonly steps: string[] = []
  private time = Date.parse('2025-03-01T10:00:00Z')
  /** In milliseconds: how far the clocks of the phones are ahead of the right time. */
  private ahead = 0
  /** The service's time as the phones have received it last. */
  private readonly serviceClock = { told: { ahead: 0, toldAt: this.time } }
  private readonly service: CountingService
  /** By the run's id: how many stages were certainly confirmed, and how many may have been. */
  private readonly confirmed = new Map<string, { least: number; most: number }>()
  /** The ids of the runs that the athlete has tried to finish. */
  private readonly finished = new Set<string>()
  /** What the athlete could not do. This does not count if the application was killed meanwhile. */
  private complaint: string | null = null

  constructor(private readonly random: Random) {
    this.service = new CountingService(
      accountId,
      random,
      () => this.time,
      () => {
        this.serviceClock.told = { ahead: -this.ahead, toldAt: this.time }
      },
    )
  }

  async play(): Promise<void> {
    const phones = [await this.takePhone(), await this.takePhone()]
    for (let i = 0; i < 100; i++) {
      this.time += 1000 * this.random(100)
      // Somebody sets the clocks, forward or back.
      if (!this.random(5)) this.ahead = (this.random(7) - 3) * 86_400_000
      const phone = phones[this.random(2)]
      const actions = Object.entries(this.actions)
      const [name, action] = actions[this.random(actions.length)] ?? []
      if (!phone || !name || !action) continue
      // Half of the time, kills the application within its first 20 statements. The longest actions have about as many.
      const statementsLeft = this.random(2) ? undefined : this.random(20)
      this.steps.push(`${phones.indexOf(phone)} ${name}`)
      const survived = await phone.application.run(
        (runs) => AccountContext.run(accountId, () => action(runs, phone, this.random(2))),
        statementsLeft,
      )
      if (survived) expect(this.complaint, 'what was begun, or is on the phone, can be trained').toBeNull()
      this.complaint = null
      if (!survived) {
        this.steps.push('killed')
        phone.screens = [null, null]
      }
      for (const one of phones) await this.check(one)
    }
    await this.settle(phones)
  }

  private readonly actions: Record<
    string,
    (runs: WorkoutRunRepository, phone: Phone, window: number) => Promise<unknown>
  > = {
    train: async (runs, phone, window) => {
      const preview = answerOf(await runs.preview('a1', 'legs'))
      const runId = preview && answerOf(await runs.create(preview))
      if (runId) await runs.start(runId)
      const screen = runId ? await this.look(runs, runId) : null
      if (phone.unfinished && screen?.runId !== phone.unfinished) this.complaint = 'The run does not go on'
      else if (phone.hasProgram && !screen) this.complaint = 'No run begins'
      if (!screen) return
      phone.screens[window] = screen
      phone.unfinished = screen.runId
    },

    refresh: async (_, phone) => {
      const isPaid = this.random(3) > 0
      phone.hasProgram = false
      await phone.receive(isPaid ? assignment : { canExecute: false, sessions: [] })
      phone.hasProgram = isPaid
    },

    tick: (runs, phone, window) => this.confirm(runs, phone, window),
    tickAgain: (runs, phone, window) => this.confirm(runs, phone, window),
    /** Two taps, or one in each window, before either is answered. */
    tickTwice: (runs, phone, window) =>
      Promise.all([this.confirm(runs, phone, window), this.confirm(runs, phone, this.random(2))]),

    finish: async (runs, phone, window) => {
      const { screens } = phone
      const screen = screens[window]
      if (!screen || this.random(3)) return
      this.finished.add(screen.runId)
      phone.unfinished = null
      await runs.finish(screen.runId, { totalStages: stages, notes: '' })
      screens[window] = null
    },

    send: async (runs) => {
      if (this.random(2)) this.service.answerAll()
      // Not awaited, because the answer may be late. `synchronize` leaves out refused results, and `sendAll` does not.
      void (this.random(2) ? runs.synchronize() : runs.sendAll())
      await new Promise((done) => setTimeout(done))
    },
  }

  private async confirm(runs: WorkoutRunRepository, { screens }: Phone, window: number): Promise<void> {
    const screen = screens[window]
    if (!screen || screen.completed >= stages) return
    const { runId, completed } = screen
    const known = this.confirmed.get(runId)
    if (known) known.most = Math.max(known.most, completed + 1)
    const isDone = answerOf(await runs.advance(runId, completed, `after ${completed + 1}`))
    if (isDone === undefined) return
    if (isDone && known) known.least = Math.max(known.least, completed + 1)
    screens[window] = isDone ? { runId, completed: completed + 1 } : await this.look(runs, runId)
  }

  private async look(runs: WorkoutRunRepository, runId: string): Promise<Screen | null> {
    const open = answerOf(await runs.open(runId))
    if (!open) return null
    const { completedStages: completed } = open.run
    if (!this.confirmed.has(runId)) this.confirmed.set(runId, { least: completed, most: completed })
    return { runId, completed }
  }

  /** Checks the runs of a phone, even if the application was just killed. */
  private async check({ application }: Phone): Promise<void> {
    await application.run((runs) =>
      AccountContext.run(accountId, async () => {
        for (const [runId, { least, most }] of this.confirmed) {
          const open = answerOf(await runs.open(runId))
          if (!open) continue
          const { completedStages } = open.run
          expect(completedStages, 'no confirmed stage is lost').toBeGreaterThanOrEqual(least)
          expect(completedStages, 'none is counted twice').toBeLessThanOrEqual(most)
          expect(open.position, 'count and position belong together').toBe(
            completedStages ? `after ${completedStages}` : null,
          )
        }
      }),
    )
  }

  /** Sends all results, and checks that the service has each one once, with the right number of stages. */
  private async settle(phones: readonly Phone[]): Promise<void> {
    this.service.isKind = true
    for (const { application } of phones) {
      await application.run((runs) =>
        AccountContext.run(accountId, async () => {
          for (let pass = 0; pass < 4; pass++) {
            this.service.answerAll()
            await runs.sendAll()
          }
          expect(answerOf(await runs.hasUnsentResults()), 'everything was sent').toBe(false)
        }),
      )
    }
    const { reports } = this.service
    const isOpen = async (runId: string) => {
      let open = false
      for (const { application } of phones) {
        await application.run((runs) =>
          AccountContext.run(accountId, async () => {
            if (answerOf(await runs.open(runId))) open = true
          }),
        )
      }
      return open
    }
    for (const [runId, { least, most }] of this.confirmed) {
      if (await isOpen(runId)) continue
      const report = reports.get(runId)
      expect(report, 'no result is lost').toBeDefined()
      expect(report?.completedStages).toBeGreaterThanOrEqual(least)
      expect(report?.completedStages).toBeLessThanOrEqual(most)
    }
    expect([...reports.keys()].filter((id) => !this.finished.has(id))).toEqual([])
  }

  private async takePhone(): Promise<Phone> {
    const guard = new DefaultGuard({ capture: () => {} })
    let documents: WorkoutDocumentDao | undefined
    const application = new MortalApplication<WorkoutRunRepository>((file) => {
      const database = new AppDatabase(new Transactions(file))
      documents = new WorkoutDocumentDao(database)
      return new WorkoutRunRepositoryImpl({
        database,
        remote: this.service,
        assignments: { get: async () => assignment },
        answers: new StoredAnswers(documents, guard),
        dashboards: { invalidateAfterRun: async () => {} },
        guard,
        now: () => new Date(this.time + this.ahead),
        countElapsed: () => this.time,
        serviceClock: this.serviceClock,
        onResultLeft: () => {},
      })
    })
    const receive = async (answer: JsonRecord) =>
      documents?.save(accountId, documentKeys.assignment('a1'), answer)
    await receive(assignment)
    return { application, screens: [null, null], unfinished: null, receive, hasProgram: true }
  }
}

const answerOf = <T>(result: Result<T>): T | undefined => valueOr(result, undefined)

it('no confirmed stage and no result is lost or counted twice, whatever happens in whatever order', async () => {
  await playStories((random) => new Story(random))
}, 60_000_000)
