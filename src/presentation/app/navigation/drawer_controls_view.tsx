import DarkModeRounded from '@mui/icons-material/DarkModeRounded'
import LightModeRounded from '@mui/icons-material/LightModeRounded'
import { Box } from '@mui/material'
import type { EventGateService } from '@/application/socket/event_gate'
import { useTranslate } from '@/core/texts/translate'
import { DrawerIconButton } from '@/presentation/shared/drawer/drawer_icon_button'
import { GateStateIndicator } from '@/presentation/shared/feedback/gate_state_indicator'

interface DrawerControlsViewProps {
  userId: string
  gate: EventGateService
  /** Tries to connect the account again. */
  onRetry: (userId: string) => Promise<void>
  isDark: boolean
  onToggleTheme: () => void
}

/** The first row of the drawer: the state of the connection, and a button that shows and changes the theme. */
export function DrawerControlsView({
  userId,
  gate,
  onRetry,
  isDark,
  onToggleTheme,
}: DrawerControlsViewProps) {
  const translate = useTranslate()
  return (
    <Box sx={{ display: 'flex', justifyContent: 'space-between', alignItems: 'center' }}>
      <GateStateIndicator userId={userId} gate={gate} onRetry={onRetry} />
      <DrawerIconButton
        icon={isDark ? DarkModeRounded : LightModeRounded}
        label={translate.get(isDark ? 'label.dark_mode' : 'label.light_mode')}
        onTap={onToggleTheme}
      />
    </Box>
  )
}
