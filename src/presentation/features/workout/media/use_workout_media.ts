import { useEffect } from 'react'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import { useOwned } from '@/platform/state_holders/hooks'
import { WorkoutMediaCubit, type WorkoutMediaKeeper } from './workout_media_cubit'

interface ShownMedia {
  accountId: string
  keeper: WorkoutMediaKeeper
  /** The same list for as long as it has the same files; null while nobody sees them. */
  attachments: readonly WorkoutMediaAttachment[] | null
}

/** The files of some attachments for as long as the view stands. */
export function useWorkoutMedia({ accountId, keeper, attachments }: ShownMedia): WorkoutMediaCubit {
  const media = useOwned(() => new WorkoutMediaCubit(accountId, keeper), accountId)
  useEffect(() => {
    if (attachments) void media.show(attachments)
  }, [media, attachments])
  return media
}

/** A newer version of the application may attach what this one cannot show. */
export const isKnownType = ({ fileType }: WorkoutMediaAttachment): boolean =>
  fileType === 'image' || fileType === 'video'
