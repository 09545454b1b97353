import type { Components, Theme } from '@mui/material/styles'
import { colorRoles } from '../color_roles'
import { black } from '../colors'
import { shadow, tintedSurface } from '../elevation'
import { lightDark } from '../light_dark'
import { noticeColors } from '../notice_colors'

const {
  primary,
  onPrimary,
  surface,
  onSurface,
  onSurfaceVariant,
  surfaceContainer,
  surfaceContainerLow,
  surfaceContainerHighest,
  secondaryContainer,
} = colorRoles

export const surfaceComponents: Components<Omit<Theme, 'components'>> = {
  MuiAppBar: {
    defaultProps: { position: 'static', elevation: 0 },
    styleOverrides: {
      root: {
        backgroundColor: lightDark(primary, surface),
        color: lightDark(onPrimary, onSurface),
        boxShadow: shadow(1, lightDark('transparent', black(0.3))),
        // Buttons and texts on the bar take its text colour.
        '& .MuiIconButton-root, & .MuiTypography-root': { color: 'inherit' },
      },
    },
  },
  MuiTabs: {
    styleOverrides: { indicator: { backgroundColor: lightDark(onPrimary, primary) } },
  },
  MuiTab: {
    styleOverrides: {
      root: ({ theme }) => ({
        ...theme.typography.button,
        fontWeight: 400,
        color: lightDark(`rgb(from ${onPrimary} r g b / 0.78)`, onSurfaceVariant),
        '&.Mui-selected': { fontWeight: 500, color: lightDark(onPrimary, primary) },
      }),
    },
  },
  MuiCard: {
    defaultProps: { elevation: 0 },
    styleOverrides: {
      root: {
        margin: 8,
        borderRadius: 20,
        backgroundColor: lightDark(tintedSurface(1), tintedSurface(2)),
        boxShadow: [
          shadow(1, lightDark(black(0.1), 'transparent')),
          shadow(2, lightDark('transparent', black(0.1))),
        ].join(),
      },
    },
  },
  MuiAlert: {
    styleOverrides: {
      root: ({ ownerState: { severity = 'success' } }) => ({
        borderRadius: 12,
        // The colours that the library mixes by itself only suit light mode.
        ...noticeColors[severity],
        '& .MuiAlert-icon': { color: 'inherit' },
      }),
    },
  },
  MuiCollapse: {
    // With `overflow: hidden`, a focused field inside would be scrolled into view, and so move away under the finger.
    styleOverrides: { root: { overflow: 'clip' }, entered: { overflow: 'visible' } },
  },
  MuiDialog: {
    styleOverrides: {
      paper: {
        margin: 24,
        borderRadius: 24,
        // With the full tint of its elevation, a light dialog would have the same colour as its buttons.
        backgroundColor: lightDark(tintedSurface(1), tintedSurface(8)),
        boxShadow: shadow(8, black(0.2)),
      },
    },
  },
  MuiDialogTitle: { styleOverrides: { root: ({ theme }) => ({ ...theme.typography.headlineSmall }) } },
  MuiDialogContent: {
    styleOverrides: {
      root: {
        // A fixed width. Otherwise the dialog would be as wide as its longest text, and change while the user types.
        'form > &': { width: 468, maxWidth: '100%' },
        // On a low screen with an open keyboard, there is no room for a field between title and buttons. So the title
        // and the buttons scroll, too.
        '@media (height < 340px)': { '&:has(input, textarea)': { flex: 'none', overflow: 'visible' } },
      },
    },
  },
  MuiDialogActions: { styleOverrides: { root: { padding: '8px 24px 24px', gap: 8 } } },
  MuiDrawer: {
    styleOverrides: {
      paper: {
        backgroundColor: surfaceContainerLow,
        variants: [
          {
            props: { anchor: 'bottom' },
            style: { borderRadius: '28px 28px 0 0', maxWidth: 640, marginInline: 'auto' },
          },
          {
            props: { anchor: 'top' },
            style: { borderRadius: '0 0 28px 28px', maxWidth: 560, marginInline: 'auto' },
          },
        ],
      },
    },
  },
  MuiListItemButton: {
    styleOverrides: {
      root: {
        minHeight: 56,
        padding: '8px 16px',
        borderRadius: 14,
        '&.Mui-selected, &.Mui-selected:hover': { backgroundColor: secondaryContainer },
      },
    },
  },
  MuiListItemIcon: { styleOverrides: { root: { minWidth: 40, color: onSurfaceVariant } } },
  MuiListItemText: {
    styleOverrides: {
      primary: ({ theme }) => ({ ...theme.typography.bodyLarge, color: onSurface }),
      secondary: ({ theme }) => ({ ...theme.typography.bodyMedium, color: onSurfaceVariant }),
    },
  },
  MuiPopover: {
    styleOverrides: {
      paper: { borderRadius: 20, backgroundColor: surfaceContainer, boxShadow: shadow(4, black(0.15)) },
    },
  },
  MuiMenu: {
    styleOverrides: {
      paper: { borderRadius: 14 },
      list: { padding: 8 },
    },
  },
  MuiMenuItem: {
    styleOverrides: {
      root: ({ theme }) => ({
        ...theme.typography.bodyMedium,
        minHeight: 48,
        borderRadius: 8,
        color: onSurface,
        '&.Mui-selected, &.Mui-selected:hover': { backgroundColor: secondaryContainer },
      }),
    },
  },
  MuiChip: {
    styleOverrides: {
      root: ({ theme }) => ({
        ...theme.typography.labelSmall,
        height: 'auto',
        minHeight: 32,
        paddingInline: 8,
        borderRadius: 10,
        backgroundColor: surfaceContainerHighest,
        color: onSurfaceVariant,
        '&.Mui-disabled': { backgroundColor: `rgb(from ${onSurface} r g b / 0.12)`, opacity: 1 },
        '&[aria-selected="true"], &[aria-pressed="true"]': { backgroundColor: secondaryContainer },
        // Makes the area that reacts to taps larger than the visible chip.
        '&.MuiChip-clickable': {
          position: 'relative',
          isolation: 'isolate',
          '&::before': { content: '""', position: 'absolute', zIndex: -1, inset: '-6px 0' },
        },
      }),
      label: { padding: '6px 4px' },
      icon: { margin: '0 4px 0 0', fontSize: 18, color: 'inherit' },
      deleteIcon: { margin: '0 -2px 0 4px', fontSize: 18, color: onSurfaceVariant },
    },
  },
  MuiBottomNavigation: {
    defaultProps: { showLabels: true },
    styleOverrides: {
      root: { height: 'auto', minHeight: 64, backgroundColor: surface, boxShadow: shadow(4, black(0.2)) },
    },
  },
  MuiBottomNavigationAction: {
    styleOverrides: {
      // All items stay visible, however narrow the screen is.
      root: { minWidth: 0, padding: '0 4px', color: onSurfaceVariant, '&.Mui-selected': { color: primary } },
    },
  },
  MuiAvatar: {
    styleOverrides: {
      root: { fontSize: 18 },
      colorDefault: { backgroundColor: colorRoles.primaryContainer, color: colorRoles.onPrimaryContainer },
    },
  },
  MuiDivider: { styleOverrides: { root: { borderColor: colorRoles.outlineVariant } } },
  MuiTooltip: {
    defaultProps: { enterTouchDelay: 500 },
    styleOverrides: {
      tooltip: ({ theme }) => ({
        ...theme.typography.bodySmall,
        color: colorRoles.onInverseSurface,
        backgroundColor: colorRoles.inverseSurface,
      }),
    },
  },
}
