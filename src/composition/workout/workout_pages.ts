import type { Subsystems } from '@/composition/subsystem'

/** Pages about training, with the services that most of them share. */
export const workoutPages = <Pages>(services: Subsystems, load: () => Promise<Pages>) =>
  services.onFirstUse(
    load,
    () => import('./workout_services'),
    () => import('./workout_media_services'),
  )
