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
 * Builds the theme of a language. Its colours are CSS variables with a light and a dark value, so that switching
 * between light and dark renders no view again.
 */
export function buildTheme(language: Language, direction: Direction): Theme {
  const { primary, onPrimary, secondary, onSecondary, error, onError, onSurface, onSurfaceVariant } =
    colorRoles
  return createTheme({
    roles: colorRoles,
    extraColors,
    // Makes the library mix colours in CSS, because its own code cannot calculate with CSS variables.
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
    // With equal values, whatever opened last lies on top. By default the library puts all sheets below all dialogs.
    zIndex: { drawer: 1300, modal: 1300 },
    focusVisible: true,
    motion: { reducedMotion: 'system' },
    components: {
      MuiTypography: {
        defaultProps: { variantMapping: textElements },
        // Avoids a single word on the last line.
        styleOverrides: { root: { textWrapStyle: 'pretty' } },
      },
      ...buttonComponents,
      ...inputComponents,
      ...surfaceComponents,
      ...controlComponents(language),
    },
  })
}
