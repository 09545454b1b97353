/** A picture that everybody may see, in the sizes that the file service has prepared. */
export interface PublicImage {
  readonly fileId: string
  /** From then on it should be asked for again. */
  readonly refreshAfterUtc: Date
  readonly variants: readonly PublicImageVariant[]
}

export interface PublicImageVariant {
  readonly width: number
  readonly height: number
  readonly format: string
  readonly url: string
}
