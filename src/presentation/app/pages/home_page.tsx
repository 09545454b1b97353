import ChatBubbleOutlineRounded from '@mui/icons-material/ChatBubbleOutlineRounded'
import ChatBubbleRounded from '@mui/icons-material/ChatBubbleRounded'
import HomeOutlined from '@mui/icons-material/HomeOutlined'
import HomeRounded from '@mui/icons-material/HomeRounded'
import SettingsOutlined from '@mui/icons-material/SettingsOutlined'
import SettingsRounded from '@mui/icons-material/SettingsRounded'
import { BottomNavigation, BottomNavigationAction, Box, type SvgIcon } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { LazyIndexedStack } from '@/presentation/shared/layout/lazy_indexed_stack'
import { MenuButton } from '../navigation/menu_button'

interface HomeTab {
  title: TextKey
  icon: typeof SvgIcon
  selectedIcon: typeof SvgIcon
}

const tabs = [
  { title: 'label.home', icon: HomeOutlined, selectedIcon: HomeRounded },
  { title: 'label.chats', icon: ChatBubbleOutlineRounded, selectedIcon: ChatBubbleRounded },
  { title: 'label.settings', icon: SettingsOutlined, selectedIcon: SettingsRounded },
] as const satisfies HomeTab[]

const chatsTab = 1

interface HomePageProps {
  buildHome: () => ReactNode
  /** With a bar of its own. */
  buildChats: () => ReactNode
  buildSettings: () => ReactNode
}

/** The frame of a signed-in account: its tabs and the way to its drawer. */
export function HomePage({ buildHome, buildChats, buildSettings }: HomePageProps) {
  const translate = useTranslate()
  const [selected, setSelected] = useState(0)
  // Always the same element, so that a long list is not rendered again when another tab is chosen.
  const [chats] = useState(buildChats)
  const withBar = (title: TextKey, build: () => ReactNode) => () => (
    <AppScaffold title={translate.get(title)} leading={<MenuButton />}>
      {build()}
    </AppScaffold>
  )
  return (
    <Box sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <Box sx={{ flex: 1, minHeight: 0 }}>
        <LazyIndexedStack
          index={selected}
          pages={[withBar('label.home', buildHome), () => chats, withBar('label.settings', buildSettings)]}
          next={chatsTab}
        />
      </Box>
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
    </Box>
  )
}
