import { colorRoles as roles } from './color_roles'

/** Of a box that tells something: a snack bar, an alert. */
export const noticeColors = {
  success: { backgroundColor: roles.primaryContainer, color: roles.onPrimaryContainer },
  error: { backgroundColor: roles.errorContainer, color: roles.onErrorContainer },
  warning: { backgroundColor: roles.tertiaryContainer, color: roles.onTertiaryContainer },
  info: { backgroundColor: roles.secondaryContainer, color: roles.onSecondaryContainer },
} as const
