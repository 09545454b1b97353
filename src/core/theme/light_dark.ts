/**
 * Whether the browser supports `light-dark()`: Chrome does since version 123, but phones with Android 7 stay at 119.
 */
export const hasLightDark = typeof CSS === 'undefined' || CSS.supports('color', 'light-dark(#000, #000)')

/** Returns a CSS colour that is `light` in light mode and `dark` in dark mode. */
export const lightDark = (light: string, dark: string): string =>
  hasLightDark ? `light-dark(${light}, ${dark})` : `var(--if-light, ${light}) var(--if-dark, ${dark})`

/**
 * Values for the variables in `lightDark`. With `initial`, `var()` returns its fallback, which is the colour. With an
 * empty variable, it returns nothing.
 */
const brightness = {
  light: '{ --if-light: initial; --if-dark: ; }',
  dark: '{ --if-light: ; --if-dark: initial; }',
}

const color = String.raw`((?:[^,()]|\([^()]*\))+)`
const pairs = new RegExp(String.raw`light-dark\(${color},${color}\)`, 'g')

/**
 * For browsers without `light-dark()`: replaces it in the page's own styles, and makes the colours follow the user's
 * choice.
 */
export function standInForLightDark(): void {
  for (const sheet of document.querySelectorAll('style')) {
    const styles = sheet.textContent
    sheet.textContent = styles.replace(pairs, (_, light, dark) => lightDark(light, dark))
  }
  const sheet = document.createElement('style')
  sheet.textContent = `
    :root ${brightness.light}
    @media (prefers-color-scheme: dark) { :root ${brightness.dark} }
    :root[style*='color-scheme: light;'] ${brightness.light}
    :root[style*='color-scheme: dark;'], .always-dark ${brightness.dark}`
  document.head.append(sheet)
}
