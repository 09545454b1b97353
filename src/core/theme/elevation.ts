import { colorRoles } from './color_roles'
import { black } from './colors'

const tints = { 1: 5, 2: 6.5, 3: 8, 4: 9, 6: 11, 8: 12 }

export type Elevation = keyof typeof tints

/** The surface colour, warmed by the tint as much as its height above the page asks for. */
export const tintedSurface = (elevation: Elevation): string =>
  `color-mix(in srgb, ${colorRoles.surfaceTint} ${tints[elevation]}%, ${colorRoles.surface})`

/** `color` stands for the near, sharp part of the shadow; the wide part is half as strong. */
export function shadow(elevation: Elevation, color = black(0.3)): string {
  const near = Math.ceil(elevation / 3)
  return `0 ${near}px ${near + 1}px ${color}, 0 ${near}px ${2 * elevation + 1}px ${near}px rgb(from ${color} r g b / calc(alpha / 2))`
}
