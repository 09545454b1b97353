import HomeOutlined from '@mui/icons-material/HomeOutlined'
import HomeRounded from '@mui/icons-material/HomeRounded'
import MenuRounded from '@mui/icons-material/MenuRounded'
import SettingsOutlined from '@mui/icons-material/SettingsOutlined'
import SettingsRounded from '@mui/icons-material/SettingsRounded'
import { BottomNavigation, BottomNavigationAction, IconButton, type SvgIcon } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { AppScaffold } from '@/presentation/shared/widgets/app_scaffold'
import { LazyIndexedStack } from '@/presentation/shared/widgets/lazy_indexed_stack'
import { AppDrawer } from '../navigation/app_drawer'

interface HomeTab {
  title: TextKey
  icon: typeof SvgIcon
  selectedIcon: typeof SvgIcon
}

const tabs = [
  { title: 'label.home', icon: HomeOutlined, selectedIcon: HomeRounded },
  { title: 'label.settings', icon: SettingsOutlined, selectedIcon: SettingsRounded },
] as const satisfies HomeTab[]

interface HomePageProps {
  buildHome: () => ReactNode
  buildSettings: () => ReactNode
}

/** The frame of a signed-in account: its tabs and the way to its drawer. */
export function HomePage({ buildHome, buildSettings }: HomePageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const [selected, setSelected] = useState(0)
  const tab = tabs[selected] ?? tabs[0]
  return (
    <AppScaffold
      fixed
      title={translate.get(tab.title)}
      leading={
        <IconButton
          aria-label={translate.get('label.open_menu')}
          onClick={() => AppDrawer.open(navigator, translate)}
        >
          <MenuRounded />
        </IconButton>
      }
      bottom={
        <BottomNavigation
          component="nav"
          value={selected}
          onChange={(_, index: number) => setSelected(index)}
          sx={{ flexShrink: 0, paddingBottom: 'env(safe-area-inset-bottom)' }}
        >
          {tabs.map(({ title, icon: Icon, selectedIcon: SelectedIcon }, index) => (
            <BottomNavigationAction
              key={title}
              label={translate.get(title)}
              icon={index === selected ? <SelectedIcon /> : <Icon />}
            />
          ))}
        </BottomNavigation>
      }
    >
      <LazyIndexedStack index={selected} pages={[buildHome, buildSettings]} />
    </AppScaffold>
  )
}
