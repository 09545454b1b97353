/*
 * Demonstrates the drawer's tiles and its selection panel with one shared list of sample people.
 * Choices draws that list and reports a tapped name through onChoose; Tiles sends the name to a
 * toast, while PanelContent sends it to the function that closes the panel. In the second case the
 * name travels back through the promise Panel awaits and ends up as the button's text.
 */
import DarkModeRounded from '@mui/icons-material/DarkModeRounded'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import HelpOutlineRounded from '@mui/icons-material/HelpOutlineRounded'
import { Avatar, Button, Stack } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { DrawerChoiceTile } from '@/presentation/shared/drawer/drawer_choice_tile'
import { DrawerIconButton } from '@/presentation/shared/drawer/drawer_icon_button'
import { DrawerMenuTile } from '@/presentation/shared/drawer/drawer_menu_tile'
import { DrawerSection } from '@/presentation/shared/drawer/drawer_section'
import { showDrawerSelectionPanel } from '@/presentation/shared/drawer/drawer_selection_panel'
import { ToastHelper } from '@/presentation/shared/feedback/toast_helper'
import { FrameWidget } from '@/presentation/shared/pictures/frame_widget'
import type { GallerySection } from '../section'

/**
 * Names serve as React keys in Choices, so they must differ. The very long last one exercises a
 * title that does not fit on one line.
 */
const people = ['سارا احمدی', 'Reza Karimi', 'یک نام بسیار بسیار بلند که در یک سطر جا نمی‌شود']

/**
 * The first person stands for the current choice: index 0 is drawn as selected and gets no onTap,
 * so onChoose can only receive the second or third name.
 */
function Choices({ onChoose }: { onChoose: (name: string) => void }) {
  return (
    <Stack spacing={1} sx={{ p: 1 }}>
      {people.map((name, index) => (
        <DrawerChoiceTile
          key={name}
          leading={
            <FrameWidget size={36}>
              <Avatar sx={{ width: 36, height: 36 }}>{name[0]}</Avatar>
            </FrameWidget>
          }
          title={name}
          subtitle="@user_name"
          selected={index === 0}
          onTap={index === 0 ? undefined : () => onChoose(name)}
        />
      ))}
    </Stack>
  )
}

/**
 * The expanded flag lives here, not in DrawerSection, so the section opens and closes only because
 * onToggle flips the flag and passes it back.
 */
function Tiles() {
  const translate = useTranslate()
  const [expanded, setExpanded] = useState(true)
  return (
    <Stack spacing={1} sx={{ maxWidth: 304 }}>
      <DrawerMenuTile icon={HelpOutlineRounded} label={translate.get('label.next')} onTap={() => {}} />
      <DrawerSection
        icon={FitnessCenterRounded}
        label={translate.get('label.previous')}
        expanded={expanded}
        onToggle={() => setExpanded(!expanded)}
      >
        <Choices onChoose={ToastHelper.show} />
      </DrawerSection>
      <div>
        <DrawerIconButton icon={DarkModeRounded} label={translate.get('label.close')} onTap={() => {}} />
      </div>
    </Stack>
  )
}

/**
 * A component of its own so that useClose runs inside the content the panel builds, not inside the
 * button that opened it. The string type must match the one Panel gives to
 * showDrawerSelectionPanel.
 */
function PanelContent() {
  const close = useClose<string>()
  return <Choices onChoose={close} />
}

function Panel() {
  const navigator = useNavigator()
  const [answer, setAnswer] = useState<string>()
  return (
    <Button
      variant="outlined"
      onClick={async (event) => {
        // Read before the await, because React clears currentTarget once the event has been
        // dispatched.
        const anchor = event.currentTarget
        // setAnswer runs only after the panel's promise settles. A result of undefined brings the
        // label back to "Open", even if a name was shown before.
        setAnswer(
          await showDrawerSelectionPanel<string>(navigator, {
            anchor,
            title: 'Accounts',
            build: () => <PanelContent />,
          }),
        )
      }}
    >
      {answer ?? 'Open'}
    </Button>
  )
}

export const section: GallerySection = { title: 'Drawer', examples: { panel: Panel, tiles: Tiles } }
