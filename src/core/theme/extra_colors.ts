/** Accent colours that are the same in light and dark mode. */
export const extraColors = {
  green: '#4caf50',
  amber: '#ffb300',
  lightBlue: '#29b6f6',
  red: '#f44336',
  grey: '#9e9e9e',
} as const

export type ExtraColors = typeof extraColors
