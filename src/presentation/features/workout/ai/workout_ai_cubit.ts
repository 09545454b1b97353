import type { Result } from '@/core/errors/result'
import type { TextKey } from '@/core/texts/text_table'
import {
  contractLimits,
  type WorkoutAiDraft,
  type WorkoutAiFrame,
  type WorkoutAiIssue,
  type WorkoutAiResult,
} from '@/domain/workout/ai/workout_ai_contract'
import { isCompleteRequest, writeWorkoutAiPrompt } from '@/domain/workout/ai/workout_ai_prompt'
import type { WorkoutAiWork } from '@/domain/workout/ai/workout_ai_work'
import type { WorkoutMovementSelection } from '@/domain/workout/movements/workout_movement'
import type { ProgramSchedule } from '@/domain/workout/programs/program_schedule'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'

/** The action that is running, or the outcome of the last one. */
export type WorkoutAiPhase =
  'editing' | 'working' | 'copied' | 'invalid' | 'ready' | 'failure' | 'errorsCopied'

export interface WorkoutAiState {
  readonly work: WorkoutAiWork
  readonly phase: WorkoutAiPhase
  /** The faults of the request or the answer. Empty again after each change. */
  readonly issues: readonly WorkoutAiIssue[]
  /** The program that was read from the answer; null again after any change, and once another action begins. */
  readonly draft: WorkoutAiDraft | null
}

interface WorkoutAiTools {
  readonly reader: { read(answer: string, frame: WorkoutAiFrame): Promise<Result<WorkoutAiResult>> }
  readonly clipboard: { copyToClipboard(text: string): Promise<Result<void>> }
}

const notices: Readonly<Partial<Record<WorkoutAiPhase, Notice>>> = {
  copied: successNotice('workout.ai.copied'),
  invalid: errorNotice({ messageKey: 'workout.ai.output_invalid' }),
  ready: successNotice('workout.ai.valid'),
  failure: errorNotice({ messageKey: 'workout.ai.failure' }),
  errorsCopied: successNotice('workout.ai.errors_copied'),
}

/** Lets an AI assistant write a program. The coach copies the prompt to the assistant and pastes its answer here. */
export class WorkoutAiCubit extends Cubit<WorkoutAiState, Notice> {
  constructor(
    private readonly schedule: ProgramSchedule,
    work: WorkoutAiWork,
    private readonly tools: WorkoutAiTools,
  ) {
    super({ work, phase: 'editing', issues: [], draft: null })
  }

  readonly write = (texts: Partial<Pick<WorkoutAiWork, 'request' | 'answer'>>): void => this.revise(texts)

  /** If a movement occurs more than once, its last version is kept, in the place of the first. */
  readonly replaceSelection = ({ movements, categoryNames }: WorkoutMovementSelection): void => {
    const unique = new Map(movements.map((movement) => [movement.movementId, movement]))
    this.revise({ movements: [...unique.values()], categoryNames })
  }

  readonly remove = (movementId: string): void => {
    const { movements } = this.state.work
    this.revise({ movements: movements.filter((movement) => movement.movementId !== movementId) })
  }

  readonly copyPrompt = async (): Promise<void> => {
    if (this.isWorking) return
    const { request, movements } = this.state.work
    const frame = { schedule: this.schedule, movements }
    if (!isCompleteRequest(request, frame)) {
      const isTooLong = request.length > contractLimits.request
      const messageKey: TextKey = isTooLong ? 'workout.ai.brief_too_long' : 'workout.ai.error.input'
      this.enter('invalid', { issues: [{ path: '$', code: 'input' }] }, errorNotice({ messageKey }))
      return
    }
    this.enter('working')
    const copied = await this.tools.clipboard.copyToClipboard(writeWorkoutAiPrompt(request, frame))
    this.enter(copied.ok ? 'copied' : 'failure')
  }

  /** Reads the answer: `draft` then has the program or, if the answer has faults, `issues` lists them. */
  readonly validate = async (): Promise<void> => {
    if (this.isWorking) return
    const { answer, movements } = this.state.work
    this.enter('working')
    const read = await this.tools.reader.read(answer, { schedule: this.schedule, movements })
    if (!read.ok) this.enter('failure')
    else this.enter(read.value.draft ? 'ready' : 'invalid', read.value)
  }

  /** Copies the report of the faults, which the coach sends to the assistant to have the answer corrected. */
  readonly copyErrors = async (report: string): Promise<void> => {
    const { state } = this
    const copied = await this.tools.clipboard.copyToClipboard(report)
    if (this.state !== state) return
    if (copied.ok) this.enter('errorsCopied', { issues: state.issues })
    else this.enter('failure', { issues: state.issues })
  }

  private get isWorking(): boolean {
    return this.state.phase === 'working'
  }

  private revise(changes: Partial<WorkoutAiWork>): void {
    if (this.isWorking) return
    this.patch({ work: { ...this.state.work, ...changes } })
    this.enter('editing')
  }

  /** Changes the phase. Its notice is shown only if the phase is a new one. */
  private enter(
    phase: WorkoutAiPhase,
    { issues = [], draft = null }: Partial<WorkoutAiResult> = {},
    notice = notices[phase],
  ): void {
    const isNew = phase !== this.state.phase
    this.patch({ phase, issues, draft })
    if (isNew && notice) this.announce(notice)
  }
}
