/** The feature that a stored file belongs to. The services know these names. */
export type FileRequestSource = 'privateMessageFile' | 'profile' | 'workoutMovement' | 'bodyMeasurement'
