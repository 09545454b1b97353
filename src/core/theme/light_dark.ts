/** Chrome has it since version 123, and phones with Android 7 stay at 119. */
export const hasLightDark = typeof CSS === 'undefined' || CSS.supports('color', 'light-dark(#000, #000)')

/** One colour for light surroundings, another for dark ones. */
export const lightDark = (light: string, dark: string): string =>
  hasLightDark ? `light-dark(${light}, ${dark})` : `var(--if-light, ${light}) var(--if-dark, ${dark})`

/** A variable that is set to nothing leaves out its colour, and one without a value shows it. */
const brightness = {
  light: '{ --if-light: initial; --if-dark: ; }',
  dark: '{ --if-light: ; --if-dark: initial; }',
}

const color = String.raw`((?:[^,()]|\([^()]*\))+)`
const pairs = new RegExp(String.raw`light-dark\(${color},${color}\)`, 'g')

/** For engines without `light-dark()`: the page's own styles do without it as well, and follow what the user has chosen. */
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
