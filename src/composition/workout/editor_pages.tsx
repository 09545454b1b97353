import { ClipboardService } from '@/application/device/clipboard_service'
import { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import { WorkoutAiReader } from '@/infrastructure/workout/ai/workout_ai_reader'
import type { Lookup } from '@/platform/service_locator/service_locator'
import { WorkoutAiCubit } from '@/presentation/features/workout/ai/workout_ai_cubit'
import { ProgramEditorPage } from '@/presentation/features/workout/editor/program_editor_page'
import { createMovementLibrary } from './movement_library'
import { createProgramEditor, type EditorOf } from './program_editor'

export function buildEditor(get: Lookup, of: EditorOf) {
  const guard = get(Guard)
  const aiTools = {
    reader: guarded('WorkoutAiReader', new WorkoutAiReader(), guard),
    clipboard: guarded('ClipboardService', get(ClipboardService), guard),
  }
  return (
    <ProgramEditorPage
      isNew={of.programId === null}
      createCubit={() => createProgramEditor(get, of)}
      createLibrary={() => createMovementLibrary(get, of)}
      createAiCubit={(schedule, work) => new WorkoutAiCubit(schedule, work, aiTools)}
    />
  )
}
