/** The roles of a Material 3 colour scheme that the theme provides. `color_schemes.css` contains a colour for each. */
export const colorRoleNames = [
  'primary',
  'onPrimary',
  'primaryContainer',
  'onPrimaryContainer',
  'secondary',
  'onSecondary',
  'secondaryContainer',
  'onSecondaryContainer',
  'tertiary',
  'onTertiary',
  'tertiaryContainer',
  'onTertiaryContainer',
  'error',
  'onError',
  'errorContainer',
  'onErrorContainer',
  'surface',
  'onSurface',
  'onSurfaceVariant',
  'surfaceDim',
  'surfaceBright',
  'surfaceContainerLowest',
  'surfaceContainerLow',
  'surfaceContainer',
  'surfaceContainerHigh',
  'surfaceContainerHighest',
  'surfaceTint',
  'outline',
  'outlineVariant',
  'shadow',
  'scrim',
  'inverseSurface',
  'onInverseSurface',
  'inversePrimary',
] as const

export type ColorRole = (typeof colorRoleNames)[number]

/** The colour roles as CSS colours; views read them as `theme.roles`. */
export type ColorRoles = Readonly<Record<ColorRole, string>>

/** `onSurfaceVariant` → `--on-surface-variant` */
export const colorVariable = (role: ColorRole): string =>
  `--${role.replace(/[A-Z]/g, (capital) => `-${capital.toLowerCase()}`)}`

/** The same object serves light and dark mode, because the browser inserts the value of each CSS variable. */
export const colorRoles = Object.fromEntries(
  colorRoleNames.map((role) => [role, `var(${colorVariable(role)})`]),
) as ColorRoles
