import {
  AuthenticationException,
  ForbiddenException,
  NetworkException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import type { JsonRecord } from '@/core/json/json_reader'
import type { WorkoutRun } from '@/domain/workout/runs/workout_run'
import type { Random } from '@/infrastructure/database/test/random_from'

/** What can happen to a request and its answer. */
const fates = [
  'answered',
  'answered',
  'answered',
  'refused',
  'lost',
  'late',
  'doubled',
  'signedOut',
  'forbidden',
  'garbled',
] as const

/** Simulates the service for runs: accepts each result once, and numbers the results of all devices. */
export class CountingService {
  readonly reports = new Map<string, JsonRecord>()
  /** If true, nothing goes wrong any more. */
  isKind = false
  private waiting: (() => void)[] = []

  constructor(
    private readonly accountId: string,
    private readonly random: Random,
    private readonly now: () => number,
    private readonly onAnswer: () => void,
  ) {}

  /** Delivers all late answers. */
  answerAll(): void {
    for (const answer of this.waiting.splice(0)) answer()
  }

  readonly list = async (): Promise<JsonRecord> => ({
    items: [...this.reports.values()].reverse().slice(0, 20),
  })

  readonly getStartPreview = async (assignmentId: string, sessionId: string): Promise<JsonRecord> => {
    if (!this.isKind && this.random(2)) throw new NetworkException('no_internet')
    return { assignmentId, sessionId, warnings: [], ordinal: this.reports.size + 1 }
  }

  /** Always fails, because tests need only the time that comes with the answer. */
  readonly get = async (): Promise<WorkoutRun> => {
    if (!this.isKind && !this.random(3)) throw new NetworkException('no_internet')
    this.onAnswer()
    throw new ForbiddenException()
  }

  readonly submitReport = async (run: WorkoutRun, report: JsonRecord): Promise<JsonRecord> => {
    const fate = this.isKind ? 'answered' : fates[this.random(fates.length)]
    if (fate === 'refused') throw new NetworkException('no_internet')
    if (fate === 'signedOut') throw new AuthenticationException()
    if (fate === 'forbidden') throw new ForbiddenException()
    const answer = this.take(run, report)
    if (fate === 'doubled') return this.take(run, report)
    if (fate === 'lost') throw new NetworkException('no_internet')
    if (fate === 'late') await new Promise<void>((resolve) => this.waiting.push(resolve))
    return fate === 'garbled' ? { ...answer, completedStages: -1 } : answer
  }

  private take({ id, assignmentId, assignedWorkoutSessionId }: WorkoutRun, report: JsonRecord): JsonRecord {
    const known = this.reports.get(id)
    if (known) {
      const isSame = Object.entries(report).every(([key, value]) => known[key] === value)
      if (!isSame) throw new ValidationException('workout.session.operation_reused')
      return known
    }
    if (String(report.completedAtUtc) < String(report.startedAtUtc))
      throw new ValidationException('errors.validation')
    if (Date.parse(String(report.completedAtUtc)) > this.now() + 86_400_000)
      throw new ValidationException('errors.validation')
    const answer = {
      ...{ id, assignmentId, assignedWorkoutSessionId, recordedByUserId: this.accountId },
      executionOrdinal: this.reports.size + 1,
      status: report.completedStages === report.totalStages ? 'Completed' : 'Incomplete',
      ...report,
    }
    this.reports.set(id, answer)
    return answer
  }
}
