import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Failure } from '@/core/errors/failure'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import { type ExecutionPlan, planExecution } from '@/domain/workout/runs/execution_plan'
import {
  atTime,
  phaseOf,
  type RunPhase,
  type RunPosition,
  type RunProgress,
  restSecondsLeft,
  startPosition,
  withGroupBegun,
  withPauseToggled,
  withRestExtended,
  withRestSkipped,
  withStageDone,
  withStageFocused,
} from '@/domain/workout/runs/run_position'
import { readStoredPosition, storePosition } from '@/domain/workout/runs/stored_position'
import type { OpenRun, RunOnDevice, WorkoutRun } from '@/domain/workout/runs/workout_run'
import type { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface WorkoutRunState {
  /** Null until it is known. */
  readonly run: WorkoutRun | null
  /**
   * Null until it has loaded, and if the run cannot continue here and its session is not known. Replaced only if the
   * athlete's measurements change.
   */
  readonly plan: ExecutionPlan | null
  readonly position: RunPosition
  /** What the athlete can do next. Changes by itself when a rest is over. */
  readonly phase: RunPhase
  /** The stored position could not be used. */
  readonly isPositionLost: boolean
  /** The run is being started or finished. */
  readonly isBusy: boolean
  /** Why the run could not be loaded. */
  readonly failure: Failure | null
}

interface RunOfPage {
  readonly runId: string
  /** The run's session, if the caller knows it. Used if the run is finished or not on this device. */
  readonly session?: WorkoutProgramSession
  readonly runs: Pick<
    WorkoutRunRepository,
    'get' | 'open' | 'start' | 'advance' | 'savePosition' | 'finish' | 'watch' | 'synchronize'
  >
  readonly time: Pick<SecureTimeService, 'now'>
}

/** In milliseconds: one day. `setTimeout` cannot wait for more than about 25 days. */
const longestWait = 86_400_000

/** One run of a session, from its start until its result is sent. */
export class WorkoutRunCubit extends Cubit<WorkoutRunState, Notice> {
  /**
   * Resolves when all positions so far are stored. `advance` waits for it, so that none of them replaces the new one.
   */
  private saving: Promise<unknown> = Promise.resolve()
  private confirming: Promise<void> | null = null
  private restEnd: ReturnType<typeof setTimeout> | undefined
  /** The measurements from which the loads of the plan were calculated, as JSON. */
  private measurements: string | undefined
  /** The stored text of the position, as it was last read or written here. */
  private storedPosition: string | null = null

  constructor(private readonly page: RunOfPage) {
    super({
      run: null,
      plan: null,
      position: startPosition,
      phase: 'ready',
      isPositionLost: false,
      isBusy: false,
      failure: null,
    })
    this.own(page.runs.watch(page.runId).subscribe((onDevice) => onDevice && this.follow(onDevice)))
    this.own(() => clearTimeout(this.restEnd))
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('load')
    const { runs, runId, session } = this.page
    await this.saving
    const open = await runs.open(runId)
    if (!wanted()) return
    if (open.ok && open.value) {
      this.show(open.value)
      return
    }
    const run = open.ok ? await runs.get(runId) : open
    if (!wanted()) return
    if (run.ok) {
      const plan = this.state.plan ?? (session ? planExecution(session, null) : null)
      this.patch({ run: run.value, plan, failure: null })
    } else if (this.state.run) this.announce(errorNotice(run.failure))
    else this.patch({ failure: run.failure })
  }

  readonly start = (): Promise<void> =>
    this.whileBusy(async () => {
      const started = await this.page.runs.start(this.page.runId)
      if (started.ok) await this.load()
      else this.announce(errorNotice(started.failure))
    })

  /** Confirms the current stage, which is shown as done only after it was stored. */
  readonly confirm = async (stage: number): Promise<void> => {
    const { phase, run } = this.state
    if (this.confirming || phase !== 'ready' || stage !== run?.completedStages) return
    this.confirming = this.advance().finally(() => {
      this.confirming = null
    })
    await this.confirming
  }

  /** Ends the preparation for a group, and begins its first stage. */
  readonly beginGroup = (): Promise<void> => this.move(withGroupBegun)

  /** Looks at a finished stage again, or returns to the current one. */
  readonly look = (stage: number): Promise<void> =>
    this.move((position, progress, now) => withStageFocused(position, progress, stage, now))

  readonly extendRest = (): Promise<void> => this.move((position, _, now) => withRestExtended(position, now))

  readonly skipRest = (): Promise<void> => this.move(withRestSkipped)

  readonly togglePause = (): Promise<void> => this.move((position, _, now) => withPauseToggled(position, now))

  /**
   * Ends the rests that are over by now, even if the application was suspended meanwhile. Stores nothing: other windows
   * calculate the same from the time, and the athlete may have paused the run in one of them.
   */
  readonly catchUp = async (): Promise<void> => {
    await this.confirming
    const { run, plan, position } = this.state
    if (this.isClosed || !plan || run?.status !== 'inProgress') return
    this.place(atTime(position, this.page.time.now()), { plan, completed: run.completedStages }, run)
  }

  /** Returns 0 if no rest is running. */
  readonly secondsLeft = (): number => restSecondsLeft(this.state.position, this.page.time.now())

  readonly finish = (notes: string): Promise<void> =>
    this.whileBusy(async () => {
      const { plan } = this.state
      if (!plan) return
      this.outdateReading()
      const { runs, runId } = this.page
      const run = await runs.finish(runId, { totalStages: plan.stages.length, notes })
      if (run.ok) {
        clearTimeout(this.restEnd)
        this.patch({ run: run.value, position: startPosition, phase: 'done' })
      } else this.announce(errorNotice(run.failure))
    })

  /** Sends the result again, even if the service has refused it before. */
  readonly send = async (): Promise<void> => {
    const sent = await this.page.runs.synchronize(this.page.runId)
    if (!sent.ok) this.announce(errorNotice(sent.failure))
  }

  private async advance(): Promise<void> {
    const { run, plan, position } = this.state
    if (!run || !plan) return
    const { runs, runId, time } = this.page
    this.outdateReading()
    const done = { plan, completed: run.completedStages + 1 }
    const now = time.now()
    const next = withStageDone(position, done, now)
    await this.saving
    this.storedPosition = storePosition(next, done, now)
    const isStored = await runs.advance(runId, run.completedStages, this.storedPosition)
    if (this.isClosed) return
    // Discards the answer of a `load` that has begun meanwhile, because it may not contain this stage.
    this.outdateReading()
    if (!isStored.ok) this.announce(errorNotice(isStored.failure))
    else if (isStored.value) this.place(next, done, { ...run, completedStages: done.completed })
    // The run has progressed or ended elsewhere, for example in another window.
    else await this.load()
  }

  /** Changes the athlete's position in the run, and stores it. */
  private async move(
    change: (position: RunPosition, progress: RunProgress, now: number) => RunPosition,
  ): Promise<void> {
    await this.confirming
    const { run, plan, position } = this.state
    if (this.isClosed || !plan || run?.status !== 'inProgress') return
    const { runs, runId, time } = this.page
    const now = time.now()
    const progress = { plan, completed: run.completedStages }
    const next = change(position, progress, now)
    if (next !== position) this.outdateReading()
    this.place(next, progress, run)
    if (next === position) return
    const text = storePosition(next, progress, now)
    this.storedPosition = text
    const saving = this.saving.then(() => runs.savePosition(runId, text))
    this.saving = saving
    const saved = await saving
    if (!saved.ok) this.announce(errorNotice(saved.failure))
  }

  /** Makes a running `load` ignore its answer, which would be older than what the athlete does now. */
  private outdateReading(): void {
    this.begin('load')
  }

  private place(position: RunPosition, progress: RunProgress, run: WorkoutRun): void {
    const now = this.page.time.now()
    this.patch({ run, position, phase: phaseOf(position, progress, now), failure: null })
    clearTimeout(this.restEnd)
    const { rest, pausedAt } = position
    if (!rest || pausedAt !== null) return
    this.restEnd = setTimeout(() => void this.catchUp(), Math.min(Math.max(rest.until - now, 0), longestWait))
  }

  private show({ run, session, basis, position: stored }: OpenRun): void {
    const measurements = JSON.stringify([basis?.bodyWeightKg, ...(basis?.oneRepMaxes ?? [])])
    const isKnown = measurements === this.measurements
    const plan = (isKnown && this.state.plan) || planExecution(session, basis)
    this.measurements = measurements
    this.storedPosition = stored
    const progress = { plan, completed: run.completedStages }
    const position =
      stored === null ? startPosition : readStoredPosition(stored, progress, this.page.time.now())
    this.patch({ plan, isPositionLost: position === null })
    this.place(position ?? startPosition, progress, run)
  }

  /** Takes over what has happened to the run elsewhere: in another window, or when its result was sent. */
  private follow({ run, position }: RunOnDevice): void {
    const { run: shown, isBusy } = this.state
    if (!shown || run.completedStages < shown.completedStages) return
    if (isOver(shown) && !isOver(run)) return
    const isSame = run.completedStages === shown.completedStages
    if (isSame) this.patch({ run })
    if (isSame && (isOver(run) || position === this.storedPosition)) return
    if (!isBusy && !this.confirming) void this.load()
  }

  private async whileBusy(work: () => Promise<void>): Promise<void> {
    if (this.state.isBusy) return
    this.patch({ isBusy: true })
    await this.confirming
    await work()
    this.patch({ isBusy: false })
  }
}

/** Whether the run was finished, so that it has a result. */
export const isOver = ({ status }: WorkoutRun): boolean => status === 'completed' || status === 'incomplete'
