/**
 * Lists the blood types once; the `BloodType` union is derived from them.
 */
export const bloodTypes = ['A+', 'A-', 'B+', 'B-', 'AB+', 'AB-', 'O+', 'O-'] as const

export type BloodType = (typeof bloodTypes)[number]
