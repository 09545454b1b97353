import { workoutAi } from './workout_ai'
import { workoutAssignment } from './workout_assignment'
import { workoutCoach } from './workout_coach'
import { workoutEditor } from './workout_editor'
import { workoutExecution } from './workout_execution'
import { workoutMeasurements } from './workout_measurements'
import { workoutMedia } from './workout_media'
import { workoutMember } from './workout_member'
import { workoutMovement } from './workout_movement'
import { workoutOrder } from './workout_order'
import { workoutProgram } from './workout_program'
import { workoutRecords } from './workout_records'
import { workoutSamples } from './workout_samples'
import { workoutSession } from './workout_session'
import { workoutSet } from './workout_set'

/** Every text about training. */
export const workout = {
  ...workoutProgram,
  ...workoutEditor,
  ...workoutSet,
  ...workoutAi,
  ...workoutSamples,
  ...workoutMovement,
  ...workoutMeasurements,
  ...workoutRecords,
  ...workoutAssignment,
  ...workoutOrder,
  ...workoutCoach,
  ...workoutMember,
  ...workoutSession,
  ...workoutExecution,
  ...workoutMedia,
}
