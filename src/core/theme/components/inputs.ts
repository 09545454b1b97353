import type { Components, Theme } from '@mui/material/styles'
import { colorRoles } from '../color_roles'
import { withAlpha } from '../colors'
import { extraColors } from '../extra_colors'
import { lightDark } from '../light_dark'

const { onSurface, onSurfaceVariant, outline, primary, surfaceContainerLow } = colorRoles
/** A darker red in light mode, because the bright red of dark mode would be hard to read on a light page. */
export const fieldErrorColor = lightDark(colorRoles.error, extraColors.red)

export const inputComponents: Components<Omit<Theme, 'components'>> = {
  MuiInputBase: {
    styleOverrides: {
      // Each line runs in the direction of its own text, but all are aligned to the side where the page's lines begin.
      input: { '&:not([dir])': { unicodeBidi: 'plaintext', textAlign: 'left' } },
    },
  },
  MuiOutlinedInput: {
    styleOverrides: {
      root: {
        flexGrow: 1,
        minHeight: 56,
        borderRadius: 12,
        backgroundColor: lightDark(
          withAlpha(surfaceContainerLow, 0.38),
          withAlpha(surfaceContainerLow, 0.72),
        ),
        '& .MuiOutlinedInput-notchedOutline, &:hover .MuiOutlinedInput-notchedOutline': {
          borderColor: lightDark(withAlpha(outline, 0.9), withAlpha(outline, 0.3)),
        },
        // Uses `:focus-within`, because the library's focus class is missing until React has hydrated the first screen.
        '&:focus-within .MuiOutlinedInput-notchedOutline': { borderColor: primary, borderWidth: 2 },
        '&.Mui-disabled .MuiOutlinedInput-notchedOutline': { borderColor: withAlpha(onSurface, 0.12) },
        '&.Mui-error .MuiOutlinedInput-notchedOutline': { borderColor: fieldErrorColor },
        '& .MuiInputAdornment-root': { color: onSurfaceVariant },
        '&.MuiInputBase-adornedEnd > input': { paddingRight: 0 },
        '&.Mui-disabled .MuiInputAdornment-root': { color: withAlpha(onSurface, 0.38) },
      },
      input: {
        height: '1.5em',
        padding: '16px',
        // Without this, a text of digits and signs would follow the page's direction: "12 - 10" would read "10 - 12".
        '&:not([dir])': { unicodeBidi: 'plaintext' },
        textAlign: 'left',
        '&::placeholder': { color: withAlpha(onSurface, 0.65), opacity: 1 },
      },
      multiline: { padding: '16px', '& textarea': { height: 'auto', padding: 0 } },
    },
  },
  MuiInputLabel: {
    styleOverrides: {
      root: ({ theme }) => ({
        ...theme.typography.bodyMedium,
        color: onSurfaceVariant,
        '&.Mui-focused': { color: primary },
        '&.Mui-error': { color: fieldErrorColor },
        // Centres the label vertically in the field, for every font size.
        transform: 'translateX(16px)',
        translate: '0 calc(16px + 0.14em)',
        transition: theme.transitions.create(['color', 'transform', 'translate', 'max-width'], {
          duration: 200,
        }),
        '&[data-shrink="true"]': {
          translate: '0 -0.61em',
          transform: 'translateX(16px) scale(0.86)',
          maxWidth: 'calc(116% - 32px)',
        },
      }),
    },
  },
  MuiFormHelperText: {
    styleOverrides: {
      root: ({ theme }) => ({
        ...theme.typography.bodySmall,
        marginInline: 16,
        '&.Mui-error': { color: fieldErrorColor },
      }),
    },
  },
}
