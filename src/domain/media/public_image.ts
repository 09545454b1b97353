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

const sizes = [128, 256, 512, 1024]

/** The size in which a picture is asked for that fills a square of so many CSS pixels. */
export function publicImageSize(side: number, devicePixelRatio: number): number {
  const needed = Math.ceil(side * devicePixelRatio)
  return sizes.find((size) => size >= needed) ?? 1024
}

/** The smallest variant that is large enough, or else the largest; null when none can be used. */
export function selectVariant({ variants }: PublicImage, width: number): PublicImageVariant | null {
  const usable = variants
    .filter((variant) => variant.format === 'webp' && variant.width === variant.height)
    .filter((variant) => sizes.includes(variant.width))
    .sort((a, b) => a.width - b.width)
  return usable.find((variant) => variant.width >= width) ?? usable.at(-1) ?? null
}
