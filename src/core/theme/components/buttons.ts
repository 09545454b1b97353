/*
 * Overrides the library's styles for text buttons, icon buttons and floating buttons, and adds a
 * button variant of its own. `buildTheme` spreads the result into the theme's `components`. The
 * colours are strings built on CSS variables, so one set of rules serves light and dark mode.
 */
import type { Components } from '@mui/material/styles'
import { colorRoles } from '../color_roles'
import { withAlpha } from '../colors'
import { shadow } from '../elevation'

declare module '@mui/material/Button' {
  // Merges into the library's interface, so that `variant="filled"` passes the type check. This
  // adds no styles; they come from the entries in `buttonComponents` whose `props` match.
  interface ButtonPropsVariantOverrides {
    /** Less prominent than `contained`. */
    filled: true
  }
}

const {
  secondaryContainer,
  onSecondaryContainer,
  errorContainer,
  onErrorContainer,
  onSurface,
  onSurfaceVariant,
} = colorRoles
/**
 * The opacities 0.38 and 0.12 equal `disabled` and `disabledBackground` in the palette of
 * `buildTheme`; change them together.
 */
const disabledText = withAlpha(onSurface, 0.38)
const disabledSurface = withAlpha(onSurface, 0.12)
/**
 * For disabled buttons with a filled surface. Variants without one only take the text colour from
 * `root`.
 */
const solid = { backgroundColor: disabledSurface, color: disabledText }

/**
 * The order of `variants` matters: a filled error button matches both `filled` entries, and the
 * later one replaces the container colours. Its `:not(.Mui-disabled)` leaves the grey of `solid`
 * in place on disabled buttons. Hover colours mix 8% of the text colour into 92% of the container
 * colour.
 */
export const buttonComponents: Components = {
  MuiButton: {
    styleOverrides: {
      root: {
        minWidth: 64,
        minHeight: 48,
        padding: '12px 16px',
        borderRadius: 14,
        fontWeight: 500,
        '&.Mui-disabled': { color: disabledText },
        variants: [
          {
            props: { variant: 'contained' },
            style: {
              boxShadow: shadow(1),
              '&:hover': { boxShadow: shadow(2) },
              '&:active': { boxShadow: shadow(1) },
              '&.Mui-disabled': solid,
            },
          },
          {
            props: { variant: 'outlined', color: 'primary' },
            style: {
              borderColor: colorRoles.outline,
              '&.Mui-disabled': { borderColor: disabledSurface },
            },
          },
          {
            props: { variant: 'filled' },
            style: {
              fontWeight: 600,
              backgroundColor: secondaryContainer,
              color: onSecondaryContainer,
              '&:hover': {
                backgroundColor: `color-mix(in srgb, ${onSecondaryContainer} 8%, ${secondaryContainer})`,
              },
              '&.Mui-disabled': solid,
            },
          },
          {
            props: { variant: 'filled', color: 'error' },
            style: { '&:not(.Mui-disabled)': { backgroundColor: errorContainer, color: onErrorContainer } },
          },
        ],
      },
    },
  },
  MuiIconButton: {
    styleOverrides: {
      root: {
        minWidth: 48,
        minHeight: 48,
        variants: [{ props: { color: 'default' }, style: { color: onSurfaceVariant } }],
        '&.Mui-disabled': { color: disabledText },
      },
    },
  },
  MuiFab: {
    styleOverrides: {
      root: {
        borderRadius: 16,
        backgroundColor: colorRoles.primaryContainer,
        color: colorRoles.onPrimaryContainer,
        textTransform: 'none',
        boxShadow: shadow(2),
        '&:hover': {
          backgroundColor: `color-mix(in srgb, ${colorRoles.onPrimaryContainer} 8%, ${colorRoles.primaryContainer})`,
          boxShadow: shadow(4),
        },
        '&.Mui-focusVisible': { boxShadow: shadow(4) },
        '&:active': { boxShadow: shadow(8) },
      },
    },
  },
}
