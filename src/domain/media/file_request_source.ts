/** The feature that a file on the file service belongs to. Services know it by this name. */
export type FileRequestSource = 'privateMessageFile' | 'profile' | 'workoutMovement' | 'bodyMeasurement'
