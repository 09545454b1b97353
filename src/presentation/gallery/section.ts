import type { ComponentType } from 'react'

/**
 * A file in `sections/` shows one family of shared views: it exports `section`. The gallery finds it by itself.
 */
export interface GallerySection {
  title: string
  /** Each entry under its own heading, in this order. */
  examples: Readonly<Record<string, ComponentType>>
}
