import { forAccount } from '@/core/context/account_context'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { WorkoutDocumentDao } from '@/infrastructure/workout/offline/workout_document_dao'
import { ProgramDraftLocalDataSource } from '@/infrastructure/workout/programs/program_draft_local_data_source'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { ProgramEditorCubit } from '@/presentation/features/workout/editor/program_editor_cubit'

export interface EditorOf {
  accountId: string
  workspace: Pick<UserWorkspace, 'categoryId'>
  programId: string | null
}

export function createProgramEditor(get: Lookup, { accountId, workspace, programId }: EditorOf) {
  const drafts = new ProgramDraftLocalDataSource(get(WorkoutDocumentDao))
  return new ProgramEditorCubit({
    subject: { categoryId: workspace.categoryId, programId },
    programs: forAccount(accountId, get(WorkoutProgramRepository)),
    drafts: forAccount(accountId, guarded('ProgramDraftRepository', drafts, get(Guard))),
    hidden$: get(AppLifecycle).hidden$,
  })
}
