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
  /** Is done for good, without a question: no tap that is meant for the menu's button may reach it. */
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
  const mustKeepOff = anchor instanceof Element && items.some(({ isFinal }) => isFinal)
  return navigator.push<T>(() => <PopupMenu items={items} />, {
    kind: 'panel',
    anchor: mustKeepOff ? beside(anchor) : anchor,
    label,
  })
}

/** Whoever taps a button once more to close its menu meets no entry there, however high the menu is. */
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
