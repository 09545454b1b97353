/** The colour roles of the Material 3 scheme, as CSS colours; views read them as `theme.roles`. */
export interface ColorRoles {
  primary: string
  onPrimary: string
  primaryContainer: string
  onPrimaryContainer: string
  secondary: string
  onSecondary: string
  secondaryContainer: string
  onSecondaryContainer: string
  tertiary: string
  onTertiary: string
  tertiaryContainer: string
  onTertiaryContainer: string
  error: string
  onError: string
  errorContainer: string
  onErrorContainer: string
  surface: string
  onSurface: string
  onSurfaceVariant: string
  surfaceDim: string
  surfaceBright: string
  surfaceContainerLowest: string
  surfaceContainerLow: string
  surfaceContainer: string
  surfaceContainerHigh: string
  surfaceContainerHighest: string
  outline: string
  outlineVariant: string
  shadow: string
  scrim: string
  inverseSurface: string
  onInverseSurface: string
  inversePrimary: string
}

declare module '@mui/material/styles' {
  interface Theme {
    roles: ColorRoles
  }
  interface ThemeOptions {
    roles?: ColorRoles
  }
}
