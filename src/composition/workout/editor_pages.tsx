import type { Lookup } from '@/platform/service_locator/service_locator'
import { ProgramEditorPage } from '@/presentation/features/workout/editor/program_editor_page'
import { createMovementLibrary } from './movement_library'
import { createProgramEditor, type EditorOf } from './program_editor'

export function buildEditor(get: Lookup, of: EditorOf) {
  return (
    <ProgramEditorPage
      isNew={of.programId === null}
      createCubit={() => createProgramEditor(get, of)}
      createLibrary={() => createMovementLibrary(get, of)}
    />
  )
}
