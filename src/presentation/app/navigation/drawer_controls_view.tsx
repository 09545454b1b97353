import DarkModeRounded from '@mui/icons-material/DarkModeRounded'
import LightModeRounded from '@mui/icons-material/LightModeRounded'
import { Box } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { DrawerIconButton } from '@/presentation/shared/widgets/drawer_icon_button'

interface DrawerControlsViewProps {
  isDark: boolean
  onToggleTheme: () => void
}

/** The first row of the drawer. The button names the mode that is in force. */
export function DrawerControlsView({ isDark, onToggleTheme }: DrawerControlsViewProps) {
  const translate = useTranslate()
  return (
    <Box sx={{ display: 'flex', justifyContent: 'end' }}>
      <DrawerIconButton
        icon={isDark ? DarkModeRounded : LightModeRounded}
        label={translate.get(isDark ? 'label.dark_mode' : 'label.light_mode')}
        onTap={onToggleTheme}
      />
    </Box>
  )
}
