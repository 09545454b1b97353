import { forAccount } from '@/core/context/account_context'
import { WorkoutMovementRepository } from '@/domain/workout/movements/workout_movement_repository'
import { ProgramDraftRepository } from '@/domain/workout/programs/program_draft_repository'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ProgramEditorCubit } from '@/presentation/features/workout/editor/program_editor_cubit'

export interface EditorOf {
  accountId: string
  workspace: Pick<UserWorkspace, 'categoryId'>
  programId: string | null
}

export function createProgramEditor(get: Lookup, { accountId, workspace, programId }: EditorOf) {
  return new ProgramEditorCubit({
    subject: { categoryId: workspace.categoryId, programId },
    programs: forAccount(accountId, get(WorkoutProgramRepository)),
    movements: forAccount(accountId, get(WorkoutMovementRepository)),
    drafts: forAccount(accountId, get(ProgramDraftRepository)),
    hidden$: get(AppLifecycle).hidden$,
  })
}
