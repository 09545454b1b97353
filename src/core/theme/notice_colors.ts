import { colorRoles as roles } from './color_roles'

/** The colours of snack bars and alerts. */
export const noticeColors = {
  success: { backgroundColor: roles.primaryContainer, color: roles.onPrimaryContainer },
  error: { backgroundColor: roles.errorContainer, color: roles.onErrorContainer },
  warning: { backgroundColor: roles.tertiaryContainer, color: roles.onTertiaryContainer },
  info: { backgroundColor: roles.secondaryContainer, color: roles.onSecondaryContainer },
} as const
