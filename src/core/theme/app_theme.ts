import { createTheme, type Theme } from '@mui/material/styles'
import type { Language } from '../texts/language'
import { type ColorRoles, colorRoles } from './color_roles'
import { withAlpha } from './colors'
import { buttonComponents } from './components/buttons'
import { controlComponents } from './components/controls'
import { inputComponents } from './components/inputs'
import { surfaceComponents } from './components/surfaces'
import { type ExtraColors, extraColors } from './extra_colors'
import type { Direction } from './text_direction'
import { buildTypography, textElements } from './typography'

declare module '@mui/material/styles' {
  interface Theme {
    roles: ColorRoles
    extraColors: ExtraColors
  }
  interface ThemeOptions {
    roles?: ColorRoles
    extraColors?: ExtraColors
    colorSpace?: string
  }
}

/**
 * The theme of a language. It holds no colours, only names of CSS variables that have a light and a dark value,
 * so the brightness changes without rendering a single view again.
 */
export function buildTheme(language: Language, direction: Direction): Theme {
  const { primary, onPrimary, secondary, onSecondary, error, onError, onSurface, onSurfaceVariant } =
    colorRoles
  return createTheme({
    roles: colorRoles,
    extraColors,
    // Makes the library mix colours in CSS; it cannot calculate with variables itself.
    colorSpace: 'oklch',
    direction,
    palette: {
      primary: { main: primary, contrastText: onPrimary },
      secondary: { main: secondary, contrastText: onSecondary },
      error: { main: error, contrastText: onError },
      text: { primary: onSurface, secondary: onSurfaceVariant, disabled: withAlpha(onSurface, 0.38) },
      background: { default: colorRoles.surface, paper: colorRoles.surfaceContainerLow },
      divider: colorRoles.outlineVariant,
      action: {
        active: onSurfaceVariant,
        hover: withAlpha(onSurface, 0.08),
        selected: withAlpha(onSurface, 0.12),
        focus: withAlpha(onSurface, 0.12),
        disabled: withAlpha(onSurface, 0.38),
        disabledBackground: withAlpha(onSurface, 0.12),
        hoverOpacity: 0.08,
      },
    },
    typography: buildTypography(language),
    // What opened last lies on top, whatever it is: the library would put all sheets below all dialogs.
    zIndex: { drawer: 1300, modal: 1300 },
    focusVisible: true,
    motion: { reducedMotion: 'system' },
    components: {
      MuiTypography: {
        defaultProps: { variantMapping: textElements },
        // No single word on the last line.
        styleOverrides: { root: { textWrapStyle: 'pretty' } },
      },
      ...buttonComponents,
      ...inputComponents,
      ...surfaceComponents,
      ...controlComponents(language),
    },
  })
}
