/** The personal details of a user, as far as the viewer may see them. */
export interface VisibleProfile {
  readonly fullName: string | null
  readonly age: number | null
  readonly gender: string | null
  readonly city: string | null
  readonly province: string | null
  readonly country: string | null
  readonly heightCm: number | null
  readonly weightKg: number | null
  readonly bloodType: string | null
  /** Whether the viewer may also see the details that the user shows only to their coach. */
  readonly canViewPrivate: boolean
}
