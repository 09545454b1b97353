/** The texts of an `AttachmentGrid`, for the files of movements and of measurements. */
export const attachmentTexts = {
  movement: {
    count: 'workout.movement.attachment_count',
    empty: 'workout.movement.attachments_empty',
    kinds: {
      title: 'workout.movement.add_attachment',
      image: 'workout.movement.add_image',
      video: 'workout.movement.add_video',
      hint: 'workout.movement.attachment_size_hint',
    },
    deletion: {
      title: 'workout.movement.delete_attachment_title',
      message: 'workout.movement.delete_attachment_body',
      confirm: 'label.delete',
      isDestructive: true,
    },
  },
  measurement: {
    count: 'workout.measurements.media.attachment_count',
    empty: 'workout.measurements.media.attachments_empty',
    kinds: {
      title: 'workout.measurements.media.add_attachment',
      image: 'workout.measurements.media.add_image',
      video: 'workout.measurements.media.add_video',
      hint: 'workout.measurements.media.attachment_size_hint',
    },
    deletion: {
      title: 'workout.measurements.media.delete_attachment_title',
      message: 'workout.measurements.media.delete_attachment_body',
      confirm: 'label.delete',
      isDestructive: true,
    },
  },
} as const

/**
 * Derived from the object above, so a set of texts added there joins this union by itself. `as
 * const` keeps each key as a literal type instead of a plain `string`. Both sets have the same
 * shape, which lets a component read `texts.kinds.title` without first telling them apart; a field
 * that only one set has could not be read through this type.
 */
export type AttachmentTexts = (typeof attachmentTexts)[keyof typeof attachmentTexts]
