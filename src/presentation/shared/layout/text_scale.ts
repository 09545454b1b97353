/** How much larger than usual the user wants text, from the font size set in the browser. */
export function textScale(): number {
  return Number.parseFloat(getComputedStyle(document.documentElement).fontSize) / 16
}
