/*
 * Lays out the home of a signed-in account: a stack of tab pages above a bottom navigation bar.
 * The selected tab is not component state. It lives in `HomeTabs`, is read through `useLatest`,
 * and a tap on the bar writes it back there, so a selection made elsewhere takes the same path as
 * a tap. That one value then decides the page on top, the filled icon, the page name and the guide
 * mark. The contents of the tabs come in as builder props, and this code adds the bars around
 * them, except for the chats.
 */
import ChatBubbleOutlineRounded from '@mui/icons-material/ChatBubbleOutlineRounded'
import ChatBubbleRounded from '@mui/icons-material/ChatBubbleRounded'
import HelpOutlineRounded from '@mui/icons-material/HelpOutlineRounded'
import HomeOutlined from '@mui/icons-material/HomeOutlined'
import HomeRounded from '@mui/icons-material/HomeRounded'
import SettingsOutlined from '@mui/icons-material/SettingsOutlined'
import SettingsRounded from '@mui/icons-material/SettingsRounded'
import TravelExploreOutlined from '@mui/icons-material/TravelExploreOutlined'
import TravelExploreRounded from '@mui/icons-material/TravelExploreRounded'
import {
  BottomNavigation,
  BottomNavigationAction,
  Box,
  IconButton,
  type SvgIcon,
  Tooltip,
} from '@mui/material'
import { type ReactNode, useEffect, useRef, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { namePage } from '@/platform/navigation/focus_of_page'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { guidePage, guideStep } from '@/presentation/shared/guide/guide_marks'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { LazyIndexedStack } from '@/presentation/shared/layout/lazy_indexed_stack'
import { MenuButton } from '../navigation/menu_button'
import { type HomeTab, HomeTabs } from './home_tabs'

interface Tab {
  name: HomeTab
  /**
   * Labels the button in the bottom bar. The headings are passed to `withBar` separately, so a new
   * key here does not change the title of the page.
   */
  title: TextKey
  icon: typeof SvgIcon
  selectedIcon: typeof SvgIcon
}

/**
 * The order has to match `pages` in `HomePage`, because the position found here is used as the
 * index there. For example, `explore` is at index 2, and so has to be the third page. Moving an
 * entry in one list alone would show the wrong page under a button.
 */
const tabs = [
  { name: 'home', title: 'label.home', icon: HomeOutlined, selectedIcon: HomeRounded },
  { name: 'chats', title: 'label.chats', icon: ChatBubbleOutlineRounded, selectedIcon: ChatBubbleRounded },
  {
    name: 'explore',
    title: 'label.explore',
    icon: TravelExploreOutlined,
    selectedIcon: TravelExploreRounded,
  },
  { name: 'settings', title: 'label.settings', icon: SettingsOutlined, selectedIcon: SettingsRounded },
] as const satisfies Tab[]

/**
 * Gives -1 for a name that is missing from `tabs`. The compiler does not notice such a gap, so a
 * new `HomeTab` needs an entry there too.
 */
const indexOf = (tab: HomeTab) => tabs.findIndex(({ name }) => name === tab)

interface HomePageProps {
  accountId: string
  /** `isActive`: whether this tab is on screen. */
  buildHome: (isActive: boolean) => ReactNode
  /** Has to build its own bar. */
  buildChats: () => ReactNode
  buildExplore: () => ReactNode
  buildSettings: () => ReactNode
  /**
   * Not a tab: the button in the settings bar pushes it as a page of its own.
   */
  buildGuideCenter: () => ReactNode
}

/** The home page of a signed-in account: its tabs, and the button that opens the drawer. */
export function HomePage({
  accountId,
  buildHome,
  buildChats,
  buildExplore,
  buildSettings,
  buildGuideCenter,
}: HomePageProps) {
  const translate = useTranslate()
  const homeTabs = useService(HomeTabs)
  // `changes` emits for selections of whatever account, so the value is read again through `of`,
  // which answers `home` if the stored choice belongs to another one.
  const selected = useLatest(homeTabs.changes, () => homeTabs.of(accountId))
  // Runs as a cleanup, when the page unmounts or gets another `accountId`, so that the account
  // begins with `home` the next time.
  useEffect(() => () => homeTabs.forget(accountId), [homeTabs, accountId])
  const frame = useRef<HTMLElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page is named after the tab that is open
  useEffect(() => namePage(frame.current), [selected])
  // Always the same element, so that a long list is not rendered again when another tab is chosen.
  const [chats] = useState(buildChats)
  // Returns a function instead of an element, so that `build` runs when the stack asks for the
  // page, not while this list is put together.
  const withBar = (title: TextKey, build: () => ReactNode, actions?: ReactNode) => () => (
    <AppScaffold title={translate.get(title)} leading={<MenuButton />} actions={actions}>
      {build()}
    </AppScaffold>
  )
  return (
    <Box
      ref={frame}
      {...guidePage(selected)}
      sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}
    >
      <Box sx={{ flex: 1, minHeight: 0 }}>
        <LazyIndexedStack
          index={indexOf(selected)}
          pages={[
            withBar('label.home', () => buildHome(selected === 'home')),
            () => chats,
            withBar('label.explore', buildExplore),
            withBar('label.settings', buildSettings, <GuideCenterButton build={buildGuideCenter} />),
          ]}
          next={indexOf('chats')}
        />
      </Box>
      <BottomNavigation
        {...guideStep('home.tabs')}
        component="nav"
        value={selected}
        onChange={(_, tab: HomeTab) => homeTabs.select(accountId, tab)}
        sx={{ flexShrink: 0, paddingBottom: 'env(safe-area-inset-bottom)' }}
      >
        {tabs.map(({ name, title, icon: Icon, selectedIcon: SelectedIcon }) => (
          <BottomNavigationAction
            key={name}
            value={name}
            label={translate.get(title)}
            icon={name === selected ? <SelectedIcon /> : <Icon />}
            aria-current={name === selected && 'page'}
          />
        ))}
      </BottomNavigation>
    </Box>
  )
}

/**
 * Hands `build` to the navigator uncalled, so the guide centre is not built along with the
 * settings tab.
 */
function GuideCenterButton({ build }: { build: () => ReactNode }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  return (
    <Tooltip title={translate.get('guide.center_title')}>
      <IconButton color="inherit" onClick={() => void navigator.push(build)}>
        <HelpOutlineRounded />
      </IconButton>
    </Tooltip>
  )
}
