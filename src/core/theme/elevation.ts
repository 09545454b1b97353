import { colorRoles } from './color_roles'
import { black } from './colors'

const tints = { 1: 5, 2: 6.5, 3: 8, 4: 9, 6: 11, 8: 12 }

export type Elevation = keyof typeof tints

/** The surface colour with a tint, which is stronger the higher an element lies above the page. */
export const tintedSurface = (elevation: Elevation): string =>
  `color-mix(in srgb, ${colorRoles.surfaceTint} ${tints[elevation]}%, ${colorRoles.surface})`

/** `color` is that of the near, sharp part of the shadow. The wide part is half as opaque. */
export function shadow(elevation: Elevation, color = black(0.3)): string {
  const near = Math.ceil(elevation / 3)
  return `0 ${near}px ${near + 1}px ${color}, 0 ${near}px ${2 * elevation + 1}px ${near}px rgb(from ${color} r g b / calc(alpha / 2))`
}
