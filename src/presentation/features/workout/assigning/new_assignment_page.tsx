import { type ReactNode, useState } from 'react'
import { ProgramPicker, type ProgramPickerProps } from '../programs/program_picker'

interface NewAssignmentPageProps extends Omit<ProgramPickerProps, 'onPicked'> {
  buildForm: (programId: string) => ReactNode
}

/** Lets the coach choose a program first, and then shows the form to assign it. */
export function NewAssignmentPage({ buildForm, ...picker }: NewAssignmentPageProps) {
  const [programId, setProgramId] = useState<string | null>(null)
  if (programId) return buildForm(programId)
  return <ProgramPicker {...picker} onPicked={({ id }) => setProgramId(id)} />
}
