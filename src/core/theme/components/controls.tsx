import SvgIcon from '@mui/material/SvgIcon'
import type { Components, Theme } from '@mui/material/styles'
import type { Language } from '../../texts/language'
import { Translate } from '../../texts/translate'
import { colorRoles } from '../color_roles'
import { withAlpha } from '../colors'

const {
  primary,
  onPrimary,
  primaryContainer,
  onSurface,
  onSurfaceVariant,
  outline,
  surfaceContainerHighest,
  error,
  onError,
} = colorRoles
const disabled = withAlpha(onSurface, 0.38)

const emptyBox = (
  <SvgIcon>
    <rect x="4" y="4" width="16" height="16" rx="3" fill="none" stroke="currentColor" strokeWidth="2" />
  </SvgIcon>
)

const tickedBox = (
  <SvgIcon>
    <rect x="3" y="3" width="18" height="18" rx="4" />
    <path d="m7 12.2 3.4 3.4L17 9" fill="none" stroke={onPrimary} strokeWidth="2" />
  </SvgIcon>
)

const dashedBox = (
  <SvgIcon>
    <rect x="3" y="3" width="18" height="18" rx="4" />
    <path d="M7.5 12h9" fill="none" stroke={onPrimary} strokeWidth="2" />
  </SvgIcon>
)

/** The name that screen readers read out for a progress indicator without a label of its own. */
const loading = (language: Language) => ({ 'aria-label': new Translate(language).get('label.loading') })

export const controlComponents = (language: Language): Components<Omit<Theme, 'components'>> => ({
  MuiSvgIcon: { styleOverrides: { fontSizeMedium: { fontSize: 24 } } },
  MuiCheckbox: {
    defaultProps: { icon: emptyBox, checkedIcon: tickedBox, indeterminateIcon: dashedBox },
    styleOverrides: {
      root: {
        padding: 12,
        color: onSurfaceVariant,
        '&.Mui-checked, &.MuiCheckbox-indeterminate': { color: primary },
        '&.Mui-disabled': { color: disabled },
      },
    },
  },
  MuiRadio: {
    styleOverrides: {
      root: {
        padding: 12,
        color: onSurfaceVariant,
        '&.Mui-checked': { color: primary },
        '&.Mui-disabled': { color: disabled },
      },
    },
  },
  MuiSwitch: {
    styleOverrides: {
      root: { width: 60, height: 48, padding: '8px 4px' },
      switchBase: {
        padding: 16,
        color: outline,
        '&.Mui-checked': {
          color: primary,
          transform: 'translateX(20px)',
          '& .MuiSwitch-thumb': { transform: 'scale(1.5)' },
          '& + .MuiSwitch-track': {
            opacity: 1,
            borderColor: 'transparent',
            backgroundColor: primaryContainer,
          },
        },
        '&.Mui-disabled, &.Mui-disabled.Mui-checked': {
          color: disabled,
          '& + .MuiSwitch-track': {
            opacity: 1,
            borderColor: withAlpha(onSurface, 0.12),
            backgroundColor: withAlpha(surfaceContainerHighest, 0.12),
          },
        },
      },
      thumb: { width: 16, height: 16, boxShadow: 'none', transition: 'transform 150ms' },
      track: {
        opacity: 1,
        boxSizing: 'border-box',
        border: `2px solid ${outline}`,
        borderRadius: 16,
        backgroundColor: surfaceContainerHighest,
      },
    },
  },
  MuiSlider: {
    styleOverrides: {
      rail: { opacity: 1, backgroundColor: surfaceContainerHighest },
      track: { backgroundColor: primary },
      thumb: {
        backgroundColor: primary,
        '&:hover, &.Mui-focusVisible, &.Mui-active': { boxShadow: `0 0 0 10px ${withAlpha(primary, 0.12)}` },
      },
      valueLabel: ({ theme }) => ({
        ...theme.typography.labelLarge,
        color: onPrimary,
        backgroundColor: primary,
      }),
    },
  },
  MuiLinearProgress: {
    defaultProps: loading(language),
    styleOverrides: {
      root: { borderRadius: 2, backgroundColor: surfaceContainerHighest },
      bar: { borderRadius: 2, backgroundColor: primary },
    },
  },
  MuiCircularProgress: {
    defaultProps: { enableTrackSlot: true, ...loading(language) },
    styleOverrides: { track: { opacity: 1, color: surfaceContainerHighest } },
  },
  MuiBadge: {
    defaultProps: { color: 'error' },
    styleOverrides: {
      standard: ({ theme }) => ({
        ...theme.typography.labelSmall,
        minWidth: '1rem',
        height: '1rem',
        padding: '0 4px',
        backgroundColor: error,
        color: onError,
      }),
      dot: { minWidth: 6, height: 6 },
    },
  },
})
