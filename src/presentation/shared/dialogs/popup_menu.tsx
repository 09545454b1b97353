import { ListItemIcon, MenuItem, type MenuItemProps, MenuList, type SvgIcon } from '@mui/material'
import type { AppNavigator, PanelPlace } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

export interface PopupMenuItem<T> {
  readonly value: T
  readonly icon: typeof SvgIcon
  readonly label: string
  /** Shows the item in the colour of errors, for an action such as deleting or blocking. */
  readonly isDestructive?: boolean
  /**
   * The action does not ask for confirmation, and is not easily undone. So a tap that was meant for the menu's button
   * must not hit this item.
   */
  readonly isFinal?: boolean
  /** False if the action is not possible at the moment. */
  readonly enabled?: boolean
}

interface PopupMenuOptions<T> {
  /** The button or the place at which the menu opens. */
  anchor: Element | PanelPlace
  /** What a screen reader calls the menu. */
  label: string
  items: readonly PopupMenuItem<T>[]
}

/** Opens a menu of actions. Resolves with the value of the chosen item, or with undefined if the menu is dismissed. */
export function showPopupMenu<T>(
  navigator: AppNavigator,
  { anchor, label, items }: PopupMenuOptions<T>,
): Promise<T | undefined> {
  const mustKeepOff = anchor instanceof Element && items.some(({ isFinal }) => isFinal)
  return navigator.push<T>(() => <PopupMenu items={items} />, {
    kind: 'panel',
    anchor: mustKeepOff ? beside(anchor) : anchor,
    label,
  })
}

/** Places the menu beside its button. So a second tap on the button, to close the menu, cannot hit an item. */
function beside(button: Element): PanelPlace {
  const { left, right, top } = button.getBoundingClientRect()
  const isOnTheLeft = left + right < innerWidth
  return {
    left: isOnTheLeft ? right : left,
    top,
    corner: { vertical: 'top', horizontal: isOnTheLeft ? 'left' : 'right' },
  }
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
