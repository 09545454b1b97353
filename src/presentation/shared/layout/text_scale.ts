/** Returns the font size that the user has set in the browser, as a multiple of the usual one. */
export function textScale(): number {
  return Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16
}
