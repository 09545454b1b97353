import type { ComponentType } from 'react'

/** The examples of one file in `sections/`, which exports them as `section`. The gallery finds the file by itself. */
export interface GallerySection {
  title: string
  /** Each example is shown under its name, in this order. */
  examples: Readonly<Record<string, ComponentType>>
}
