import { afterEach, expect, it, vi } from 'vitest'

afterEach(() => {
  document.documentElement.style.colorScheme = ''
  document.body.className = ''
  vi.restoreAllMocks()
})

it('shows the same colours in browsers without light-dark(), in the brightness that the user has chosen', async () => {
  vi.spyOn(CSS, 'supports').mockReturnValue(false)
  const { lightDark, standInForLightDark } = await import('./light_dark')
  const page = document.createElement('style')
  page.textContent = `
    :root, .always-dark { --surface: light-dark(#f5fafc, #0f1416) }
    p { outline-color: light-dark(var(--surface), transparent) }`
  document.head.append(page)
  standInForLightDark()
  const view = document.body.appendChild(document.createElement('p'))
  view.style.backgroundColor = 'var(--surface)'
  view.style.color = `rgb(from ${lightDark('#fff', 'var(--surface)')} r g b / 50%)`
  const colours = ['light', 'dark'].map((mode) => {
    document.documentElement.style.colorScheme = mode
    const { backgroundColor, color, outlineColor } = getComputedStyle(view)
    return [backgroundColor, color, outlineColor]
  })
  expect(colours).toEqual([
    ['rgb(245, 250, 252)', 'color(srgb 1 1 1 / 0.5)', 'rgb(245, 250, 252)'],
    ['rgb(15, 20, 22)', 'color(srgb 0.0588235 0.0784314 0.0862745 / 0.5)', 'rgba(0, 0, 0, 0)'],
  ])
  document.documentElement.style.colorScheme = 'light'
  document.body.className = 'always-dark'
  expect(getComputedStyle(view).backgroundColor).toBe('rgb(15, 20, 22)')
})
