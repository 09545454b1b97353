import { ListItemIcon, MenuItem, type MenuItemProps, MenuList, type SvgIcon } from '@mui/material'
import type { AppNavigator, PanelPlace } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

export interface PopupMenuItem<T> {
  readonly value: T
  readonly icon: typeof SvgIcon
  readonly label: string
  /** For what takes something away. */
  readonly isDestructive?: boolean
  /** Is done for good, without a question: the menu may open under a finger that taps twice. */
  readonly isFinal?: boolean
  /** False for what cannot be done at the moment. */
  readonly enabled?: boolean
}

interface PopupMenuOptions<T> {
  /** The button or the place at which the menu opens. */
  anchor: Element | PanelPlace
  /** What a screen reader calls the menu. */
  label: string
  items: readonly PopupMenuItem<T>[]
}

/** A few things that can be done; nothing when the menu is dismissed. */
export function showPopupMenu<T>(
  navigator: AppNavigator,
  { anchor, label, items }: PopupMenuOptions<T>,
): Promise<T | undefined> {
  return navigator.push<T>(() => <PopupMenu items={items} />, { kind: 'panel', anchor, label })
}

function PopupMenu<T>({ items }: Pick<PopupMenuOptions<T>, 'items'>) {
  const close = useClose<T>()
  return (
    <MenuList autoFocus sx={{ minWidth: 192, outline: 'none' }}>
      {items.map(({ value, icon: Icon, label, isDestructive = false, isFinal = false, enabled = true }) => {
        const Item = isFinal ? FinalItem : MenuItem
        return (
          <Item
            key={label}
            disabled={!enabled}
            onClick={() => close(value)}
            sx={({ roles }) => ({ minHeight: 48, ...(isDestructive && { color: roles.error }) })}
          >
            <ListItemIcon sx={{ color: 'inherit' }}>
              <Icon />
            </ListItemIcon>
            {label}
          </Item>
        )
      })}
    </MenuList>
  )
}

const FinalItem = (props: MenuItemProps) => <MenuItem ref={useAimedAt()} {...props} />
