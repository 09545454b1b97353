import FlagOutlined from '@mui/icons-material/FlagOutlined'
import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import { IconButton } from '@mui/material'
import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'

/** The menu on the profile of another user, with which the viewer can report the profile. */
export function ProfileMenu({ onReport }: { onReport: () => void }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const button = useRef<HTMLButtonElement>(null)
  const label = translate.get('label.menu')
  const open = useChoice(
    async () =>
      button.current
        ? showPopupMenu(navigator, {
            anchor: button.current,
            label,
            items: [{ value: onReport, icon: FlagOutlined, label: translate.get('help.reportSports') }],
          })
        : undefined,
    (run) => run(),
  )
  return (
    <IconButton ref={button} aria-label={label} aria-haspopup="menu" onClick={open}>
      <MoreVertRounded />
    </IconButton>
  )
}
