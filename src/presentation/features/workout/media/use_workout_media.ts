import { useEffect } from 'react'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import { useOwned } from '@/platform/state_holders/hooks'
import { WorkoutMediaCubit, type WorkoutMediaKeeper } from './workout_media_cubit'

interface ShownMedia {
  accountId: string
  keeper: WorkoutMediaKeeper
  /** Has to stay the same array while the files are the same. Null until the user can see them. */
  attachments: readonly WorkoutMediaAttachment[] | null
}

/** Returns a `WorkoutMediaCubit` for some attachments, which is closed when the view is unmounted. */
export function useWorkoutMedia({ accountId, keeper, attachments }: ShownMedia): WorkoutMediaCubit {
  const media = useOwned(() => new WorkoutMediaCubit(accountId, keeper), accountId)
  useEffect(() => {
    if (attachments) void media.show(attachments)
  }, [media, attachments])
  return media
}

/** Newer versions of the application may attach types of files that this one cannot show. */
export const isKnownType = ({ fileType }: WorkoutMediaAttachment): boolean =>
  fileType === 'image' || fileType === 'video'
