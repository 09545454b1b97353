import MoreVertRounded from '@mui/icons-material/MoreVertRounded'
import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { type PopupMenuItem, showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { useAfterScrolling } from '@/presentation/shared/layout/use_after_scrolling'
import { RoundButton } from './round_button'

interface HeaderMenuProps<T> {
  items: readonly PopupMenuItem<T>[]
  /** Whether the chosen action is still running. */
  isBusy?: boolean
  onChosen: (value: T) => void
}

export function HeaderMenu<T>({ items, isBusy, onChosen }: HeaderMenuProps<T>) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const button = useRef<HTMLButtonElement>(null)
  const label = translate.get('label.menu')
  const choose = useChoice(
    async () => button.current && showPopupMenu(navigator, { anchor: button.current, label, items }),
    (chosen) => chosen !== null && onChosen(chosen),
  )
  // On the user's own profile, the menu is about the visible photo, which may have changed just before the tap.
  const open = useAfterScrolling(choose)
  return (
    <RoundButton ref={button} icon={MoreVertRounded} label={label} hasMenu isBusy={isBusy} onTap={open} />
  )
}
