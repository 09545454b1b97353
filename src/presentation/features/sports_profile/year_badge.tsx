import { Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { YearCalendar } from '@/presentation/shared/pickers/year_calendar'

/** Shows a Gregorian year in the user's calendar. */
export function YearBadge({ year }: { year: number }) {
  const { language } = useTranslate()
  return (
    <Typography
      component="span"
      variant="labelSmall"
      sx={({ roles }) => ({
        padding: '4px 8px',
        borderRadius: '10px',
        backgroundColor: roles.secondaryContainer,
        color: roles.onSecondaryContainer,
        fontWeight: 700,
      })}
    >
      {YearCalendar.of(language).label(year)}
    </Typography>
  )
}
