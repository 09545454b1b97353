import type { Subsystems } from '@/composition/subsystem'

/** Pages about training, which are loaded together with the services that most of them need. */
export const workoutPages = <Pages>(services: Subsystems, load: () => Promise<Pages>) =>
  services.onFirstUse(
    load,
    () => import('./workout_services'),
    () => import('./workout_media_services'),
  )
