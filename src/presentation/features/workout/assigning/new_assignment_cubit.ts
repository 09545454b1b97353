import { type Failure, UnansweredFailure } from '@/core/errors/failure'
import { valueOr } from '@/core/errors/result'
import { parseGroupedWholeAmount } from '@/core/formats/numeric_input'
import type {
  AssignmentSchedule,
  NewAssignment,
  WorkoutPricing,
} from '@/domain/workout/assignments/new_assignment'
import type { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { contentOf, haveSameContent } from '@/domain/workout/programs/program_draft'
import type { ProgramDraftRepository } from '@/domain/workout/programs/program_draft_repository'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import type { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice } from '@/presentation/shared/notices/notice'

export interface NewAssignmentState {
  readonly program: WorkoutProgram | null
  readonly pricing: WorkoutPricing | null
  /** The coach has changed the program without saving it. The athlete will not get these changes. */
  readonly hasDraft: boolean
  /** Why the program or the prices could not be loaded. */
  readonly failure: Failure | null
  readonly athleteId: string | null
  /** In toman, as typed. */
  readonly amount: string
  readonly startDate: Date
  /** Only flexible programs have an end that the coach chooses. */
  readonly endDate: Date | null
  readonly schedule: AssignmentSchedule | 'loading' | 'failed'
  /** The assignment may exist already, for example because the answer to an earlier attempt was lost. */
  readonly mayBeThere: boolean
  readonly isSending: boolean
}

interface NewAssignmentOf {
  readonly categoryId: string
  readonly programId: string
  /** Null if the coach still has to choose. */
  readonly athleteId: string | null
  /** The coach assigns the program to themselves, and pays nothing. */
  readonly isForSelf: boolean
  readonly programs: Pick<WorkoutProgramRepository, 'get'>
  readonly assignments: Pick<WorkoutAssignmentRepository, 'create' | 'getPricing' | 'getSchedule'>
  readonly drafts: Pick<ProgramDraftRepository, 'get'>
  readonly now: () => Date
}

/** Assigns a program to an athlete, for a certain time and price. */
export class NewAssignmentCubit extends Cubit<NewAssignmentState, Notice> {
  constructor(private readonly of: NewAssignmentOf) {
    super({
      program: null,
      pricing: null,
      hasDraft: false,
      failure: null,
      athleteId: of.athleteId,
      amount: '',
      startDate: startOfDay(of.now()),
      endDate: null,
      schedule: 'loading',
      mayBeThere: false,
      isSending: false,
    })
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('load')
    const { categoryId, programId, isForSelf, programs, assignments, drafts } = this.of
    this.patch({ failure: null })
    const [program, pricing, kept] = await Promise.all([
      programs.get(programId),
      isForSelf ? null : assignments.getPricing(),
      drafts.get({ categoryId, programId }),
    ])
    if (!wanted()) return
    if (!program.ok) return this.patch({ failure: program.failure })
    if (pricing && !pricing.ok) return this.patch({ failure: pricing.failure })
    const draft = valueOr(kept, null)?.draft
    const hasDraft = draft !== undefined && !haveSameContent(program.value, contentOf(draft))
    this.patch({ program: program.value, pricing: pricing?.value ?? null, hasDraft })
    await this.loadSchedule()
  }

  /** Asks for the number of sessions and the end of the program, for the start that was chosen last. */
  readonly loadSchedule = async (): Promise<void> => {
    const wanted = this.begin('schedule')
    const { startDate } = this.state
    this.patch({ schedule: 'loading' })
    const schedule = await this.of.assignments.getSchedule(this.of.programId, startDate)
    if (wanted()) this.patch({ schedule: schedule.ok ? schedule.value : 'failed' })
  }

  readonly chooseAthlete = (athleteId: string): void => {
    if (!this.state.isSending) this.patch({ athleteId })
  }

  readonly writeAmount = (amount: string): void => {
    if (!this.state.isSending) this.patch({ amount })
  }

  readonly chooseStart = async (startDate: Date): Promise<void> => {
    if (this.state.isSending) return
    this.patch({ startDate })
    await this.loadSchedule()
  }

  readonly chooseEnd = (endDate: Date): void => {
    if (!this.state.isSending) this.patch({ endDate })
  }

  /** Returns the assignment as it is in the form; null without a program, an athlete or a readable price. */
  compose(): NewAssignment | null {
    const { program, athleteId, startDate, endDate } = this.state
    const { categoryId, isForSelf } = this.of
    const amount = isForSelf ? 0 : parseGroupedWholeAmount(this.state.amount)
    if (!program || !athleteId || amount === null) return null
    return {
      programId: program.id,
      athleteId,
      categoryId,
      name: program.name,
      startDate,
      endDate: program.scheduleType === 'Flexible' ? endDate : null,
      amount,
    }
  }

  /** Returns the id of the new assignment. Returns null after a failure, and while another one is being sent. */
  readonly send = async (assignment: NewAssignment): Promise<string | null> => {
    if (this.state.isSending) return null
    this.patch({ isSending: true })
    const created = await this.of.assignments.create(assignment)
    if (created.ok) {
      this.patch({ isSending: false, mayBeThere: false })
      return created.value
    }
    const { failure } = created
    const mayBeThere = failure instanceof UnansweredFailure || failure.messageKey === 'errors.assigned_before'
    this.patch({ isSending: false, mayBeThere })
    this.announce(errorNotice(failure))
    return null
  }
}

export const startOfDay = (moment: Date): Date =>
  new Date(moment.getFullYear(), moment.getMonth(), moment.getDate())
