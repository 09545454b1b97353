/** A picture that everybody may see, in the sizes that the file service offers. */
export interface PublicImage {
  readonly fileId: string
  /** From this time on, the URLs should be requested again. */
  readonly refreshAfterUtc: Date
  readonly variants: readonly PublicImageVariant[]
}

export interface PublicImageVariant {
  readonly width: number
  readonly height: number
  readonly format: string
  readonly url: string
}

const sizes = [128, 256, 512, 1024]

/** Returns the size in which to request a picture for a square. `side` is in CSS pixels. */
export function publicImageSize(side: number, devicePixelRatio: number): number {
  const needed = Math.ceil(side * devicePixelRatio)
  return sizes.find((size) => size >= needed) ?? 1024
}

/** Returns the smallest variant that is large enough, otherwise the largest one; null if none can be used. */
export function selectVariant({ variants }: PublicImage, width: number): PublicImageVariant | null {
  const usable = variants
    .filter((variant) => variant.format === 'webp' && variant.width === variant.height)
    .filter((variant) => sizes.includes(variant.width))
    .sort((a, b) => a.width - b.width)
  return usable.find((variant) => variant.width >= width) ?? usable.at(-1) ?? null
}
