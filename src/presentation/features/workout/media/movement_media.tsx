import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'

interface MovementMediaProps {
  accountId: string
  /** Of the movements that the screen is about. */
  attachments: readonly WorkoutMediaAttachment[]
  /** A row of pictures, or one button that opens them. */
  form: 'strip' | 'button'
}

/** Pictures and videos that show how movements are done. */
export function MovementMedia(_: MovementMediaProps) {
  return null
}
