import { forAccount } from '@/core/context/account_context'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { ProgramDraftRepository } from '@/domain/workout/programs/program_draft_repository'
import { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import { deviceTime } from '@/platform/calendar/device_time'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { NewAssignmentCubit } from '@/presentation/features/workout/assigning/new_assignment_cubit'

interface NewAssignmentOf {
  accountId: string
  workspace: Pick<UserWorkspace, 'categoryId'>
  programId: string
  athleteId?: string
}

export function createNewAssignment(
  get: Lookup,
  { accountId, workspace: { categoryId }, programId, athleteId }: NewAssignmentOf,
): NewAssignmentCubit {
  return new NewAssignmentCubit({
    categoryId,
    programId,
    athleteId: athleteId ?? null,
    isForSelf: athleteId === accountId,
    programs: forAccount(accountId, get(WorkoutProgramRepository)),
    assignments: forAccount(accountId, get(WorkoutAssignmentRepository)),
    drafts: forAccount(accountId, get(ProgramDraftRepository)),
    now: deviceTime,
  })
}
