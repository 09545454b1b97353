import ArchiveOutlined from '@mui/icons-material/ArchiveOutlined'
import AssignmentIndOutlined from '@mui/icons-material/AssignmentIndOutlined'
import ContentCopyRounded from '@mui/icons-material/ContentCopyRounded'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import DriveFileRenameOutlineRounded from '@mui/icons-material/DriveFileRenameOutlineRounded'
import EditOutlined from '@mui/icons-material/EditOutlined'
import PeopleOutlineRounded from '@mui/icons-material/PeopleOutlineRounded'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import SelfImprovementRounded from '@mui/icons-material/SelfImprovementRounded'
import UnarchiveOutlined from '@mui/icons-material/UnarchiveOutlined'
import type { Failure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type { Translate } from '@/core/texts/translate'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import type { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import type { PopupMenuItem } from '@/presentation/shared/dialogs/popup_menu'
import { askForName } from '../movements/name_dialog'
import { ProgramPreviewPage } from '../shared/program_preview_page'

/** What the actions on a program need. The functions each open a page above the library, and resolve when it closes. */
export interface ProgramWork {
  readonly navigator: AppNavigator
  readonly programs: Pick<
    WorkoutProgramRepository,
    'get' | 'activate' | 'rename' | 'clone' | 'setArchived' | 'delete'
  >
  readonly edit: (programId: string) => Promise<unknown>
  readonly assign: (program: WorkoutProgram) => Promise<unknown>
  readonly assignToSelf: (program: WorkoutProgram) => Promise<unknown>
  readonly showRecipients: (program: WorkoutProgram) => Promise<unknown>
}

/**
 * Returns the failure to show; null if there is none, for example because the coach has cancelled the action or left
 * the page. `hasStayed` tells after an await whether the coach is still on the page.
 */
export type ProgramAction = (
  work: ProgramWork,
  program: WorkoutProgram,
  hasStayed: () => boolean,
) => Promise<Failure | null>

/** Loads the whole program, because the list does not have its sessions, and shows it. */
export const previewProgram = async (
  { navigator, programs }: Pick<ProgramWork, 'navigator' | 'programs'>,
  { id }: WorkoutProgram,
  hasStayed: () => boolean,
): Promise<Failure | null> => {
  const program = await programs.get(id)
  if (!hasStayed()) return null
  if (!program.ok) return program.failure
  await navigator.push(() => <ProgramPreviewPage program={program.value} />)
  return null
}

const opening =
  (page: 'assign' | 'assignToSelf' | 'showRecipients'): ProgramAction =>
  async (work, program) => {
    await work[page](program)
    return null
  }
const assign = opening('assign')
const assignToSelf = opening('assignToSelf')
const showRecipients = opening('showRecipients')

const edit: ProgramAction = async (work, { id }) => {
  await work.edit(id)
  return null
}

const clone: ProgramAction = async (work, program, hasStayed) => {
  const copy = await work.programs.clone(program)
  if (!copy.ok) return copy.failure
  if (hasStayed()) await work.edit(copy.value.id)
  return null
}

const longestName = 50

const rename: ProgramAction = async ({ navigator, programs }, { id, name: initialName }) => {
  await askForName(navigator, {
    title: 'workout.program.rename',
    label: 'workout.program.name',
    initialName,
    validate: (name) => (name.length > longestName ? 'workout.program.name_invalid' : null),
    save: (name) => withLatest(programs, id, (program) => programs.rename(program, name)),
  })
  return null
}

/** Activates a draft, such as a copy whose editor was left without saving. */
const activate: ProgramAction = async ({ programs }, { id }) => {
  const activated = await programs.activate(id)
  return activated.ok ? null : activated.failure
}

const toggleArchived: ProgramAction = async ({ programs }, { id, isArchived }) => {
  const changed = await withLatest(programs, id, (program) => programs.setArchived(program, !isArchived))
  return changed.ok ? null : changed.failure
}

const remove: ProgramAction = async ({ navigator, programs }, { id, name }) => {
  const isSure = await ConfirmationDialog.show(navigator, {
    title: 'workout.management.delete_title',
    message: (translate) => translate.get('workout.management.delete_body', { name }),
    confirm: 'label.delete',
    cancel: 'label.back',
    isDestructive: true,
  })
  if (!isSure) return null
  const deleted = await programs.delete(id)
  return deleted.ok ? null : deleted.failure
}

/** Loads the program first: the service refuses changes of an older version, which the list may have. */
async function withLatest(
  programs: Pick<WorkoutProgramRepository, 'get'>,
  programId: string,
  change: (program: WorkoutProgram) => Promise<Result<WorkoutProgram>>,
): Promise<Result<WorkoutProgram>> {
  const program = await programs.get(programId)
  return program.ok ? change(program.value) : program
}

interface MenuOptions {
  /** The coach is also an athlete in the same sport. */
  canAssignToSelf: boolean
}

/** The actions for the program. Those that its present state does not allow are missing or disabled. */
export function programMenu(
  translate: Translate,
  program: WorkoutProgram,
  { canAssignToSelf }: MenuOptions,
): readonly PopupMenuItem<ProgramAction>[] {
  const { isLocked, isArchived, status, assignmentCount } = program
  const enabled = status === 'active' && !isArchived
  const items: (PopupMenuItem<ProgramAction> | false)[] = [
    !isLocked && { value: edit, icon: EditOutlined, label: translate.get('workout.program.edit') },
    !isLocked && {
      value: rename,
      icon: DriveFileRenameOutlineRounded,
      label: translate.get('workout.program.rename'),
    },
    status === 'inactive' &&
      !isArchived && {
        value: activate,
        icon: PlayArrowRounded,
        label: translate.get('workout.program.activate'),
        isFinal: true,
      },
    {
      value: assign,
      icon: AssignmentIndOutlined,
      label: translate.get('workout.management.assign'),
      enabled,
    },
    canAssignToSelf && {
      value: assignToSelf,
      icon: SelfImprovementRounded,
      label: translate.get('workout.personal.activate'),
      enabled,
    },
    {
      value: clone,
      icon: ContentCopyRounded,
      label: translate.get(isLocked ? 'workout.program.copy_to_edit' : 'workout.management.clone'),
      isFinal: true,
    },
    {
      value: showRecipients,
      icon: PeopleOutlineRounded,
      label: translate.get('workout.management.recipients', { n: assignmentCount }),
    },
    isArchived
      ? { value: toggleArchived, icon: UnarchiveOutlined, label: translate.get('workout.program.restore') }
      : { value: toggleArchived, icon: ArchiveOutlined, label: translate.get('workout.program.archive') },
    !isLocked && {
      value: remove,
      icon: DeleteOutlineRounded,
      label: translate.get('workout.management.delete'),
      isDestructive: true,
    },
  ]
  return items.filter((item) => item !== false)
}
