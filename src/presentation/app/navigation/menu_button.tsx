import MenuRounded from '@mui/icons-material/MenuRounded'
import { IconButton } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { AppDrawer } from './app_drawer'

/** Opens the drawer, from the bar of each tab. */
export function MenuButton() {
  const translate = useTranslate()
  const navigator = useNavigator()
  return (
    <IconButton
      {...guideStep('home.menu')}
      aria-label={translate.get('label.open_menu')}
      onClick={() => AppDrawer.open(navigator, translate)}
    >
      <MenuRounded />
    </IconButton>
  )
}
