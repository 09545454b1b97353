import HomeOutlined from '@mui/icons-material/HomeOutlined'
import HomeRounded from '@mui/icons-material/HomeRounded'
import MenuRounded from '@mui/icons-material/MenuRounded'
import SettingsOutlined from '@mui/icons-material/SettingsOutlined'
import SettingsRounded from '@mui/icons-material/SettingsRounded'
import {
  AppBar,
  BottomNavigation,
  BottomNavigationAction,
  Box,
  Drawer,
  IconButton,
  type SvgIcon,
  Toolbar,
  Typography,
} from '@mui/material'
import { type ReactNode, useEffect, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { LazyIndexedStack } from '@/presentation/shared/widgets/lazy_indexed_stack'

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
  buildDrawer: (closeDrawer: () => void) => ReactNode
  /** For an account that was chosen in the drawer, which stays open for the eye. */
  openDrawerOnStart: boolean
  onDrawerOpenedOnStart: () => void
}

/** The frame of a signed-in account: its tabs and the drawer. */
export function HomePage(props: HomePageProps) {
  const translate = useTranslate()
  const [selected, setSelected] = useState(0)
  const [isDrawerOpen, setDrawerOpen] = useState(props.openDrawerOnStart)
  const { openDrawerOnStart, onDrawerOpenedOnStart } = props
  useEffect(() => {
    if (openDrawerOnStart) onDrawerOpenedOnStart()
  }, [openDrawerOnStart, onDrawerOpenedOnStart])
  const tab = tabs[selected] ?? tabs[0]
  const closeDrawer = () => setDrawerOpen(false)
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <AppBar sx={{ paddingTop: 'env(safe-area-inset-top)' }}>
        <Toolbar disableGutters sx={{ display: 'grid', gridTemplateColumns: '56px 1fr 56px' }}>
          <IconButton
            aria-label={translate.get('label.open_menu')}
            onClick={() => setDrawerOpen(true)}
            sx={{ justifySelf: 'center' }}
          >
            <MenuRounded />
          </IconButton>
          <Typography component="h1" variant="titleMedium" noWrap sx={{ textAlign: 'center' }}>
            {translate.get(tab.title)}
          </Typography>
        </Toolbar>
      </AppBar>
      <Box component="main" sx={{ flex: 1, minHeight: 0 }}>
        <LazyIndexedStack index={selected} pages={[props.buildHome, props.buildSettings]} />
      </Box>
      <BottomNavigation
        component="nav"
        showLabels
        value={selected}
        onChange={(_, index: number) => setSelected(index)}
        sx={{ height: 'auto', minHeight: 64, paddingBottom: 'env(safe-area-inset-bottom)' }}
      >
        {tabs.map(({ title, icon: Icon, selectedIcon: SelectedIcon }, index) => (
          <BottomNavigationAction
            key={title}
            label={translate.get(title)}
            icon={index === selected ? <SelectedIcon /> : <Icon />}
          />
        ))}
      </BottomNavigation>
      <Drawer open={isDrawerOpen} onClose={closeDrawer}>
        {props.buildDrawer(closeDrawer)}
      </Drawer>
    </Box>
  )
}
