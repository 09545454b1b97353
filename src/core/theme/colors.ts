/** Returns the colour with `alpha` as its opacity, whatever its opacity was before. */
export const withAlpha = (color: string, alpha: number): string => `rgb(from ${color} r g b / ${alpha})`

export const black = (alpha: number): string => `rgb(0 0 0 / ${alpha})`
export const white = (alpha: number): string => `rgb(255 255 255 / ${alpha})`
