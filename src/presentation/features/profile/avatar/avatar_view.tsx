import { Box } from '@mui/material'
import type { Theme } from '@mui/material/styles'
import { useProfile } from '../observation/use_profile'
import { initialsOf } from './initials'

/** The round picture of a user: the initials on a colour that belongs to the name. */
export function AvatarView({ userId, size }: { userId: string; size: number }) {
  const { profile } = useProfile(userId)
  const name = profile?.name ?? ''
  return (
    <Box
      // The name stands beside it.
      aria-hidden
      sx={(theme) => ({
        display: 'grid',
        placeItems: 'center',
        flexShrink: 0,
        borderRadius: '50%',
        backgroundColor: `color-mix(in srgb, ${accentOf(name, theme)} 30%, ${theme.roles.surface})`,
        color: theme.roles.onSurface,
        fontFamily: theme.typography.fontFamily,
        fontWeight: 700,
        lineHeight: 1,
      })}
      style={{ width: size, height: size, fontSize: size / 2.5 }}
    >
      {initialsOf(name)}
    </Box>
  )
}

function accentOf(name: string, { roles, extraColors }: Theme): string {
  const { green, amber, lightBlue, red } = extraColors
  const accents = [lightBlue, green, amber, roles.tertiary, red, roles.primary]
  const sum = [...name].reduce((total, character) => total + (character.codePointAt(0) ?? 0), 0)
  return accents[sum % accents.length] ?? roles.primary
}
