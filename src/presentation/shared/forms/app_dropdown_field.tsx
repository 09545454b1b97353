import CheckRounded from '@mui/icons-material/CheckRounded'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import { MenuItem, MenuList, type SvgIcon, Typography } from '@mui/material'
import { useRef } from 'react'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { AppFormField, type FormValue } from './app_form_field'
import { AppPickerField } from './app_picker_field'

export interface AppDropdownItem<T> {
  /** Null for an item that stands for "no choice", such as a filter that lets everything through. */
  value: T
  label: string
}

interface AppDropdownFieldProps<T> extends FormValue<T | null> {
  /** A value that no item has counts as none. */
  value: T | null
  label: string
  /** False where a heading above the field says its name already. */
  isNamed?: boolean
  hint: string
  leadingIcon?: typeof SvgIcon
  enabled?: boolean
  loading?: boolean
  items: readonly AppDropdownItem<T>[]
  onChanged: (value: T) => void
  /** Tells also of the choice of the item that is selected already. */
  reportSameValue?: boolean
}

/** One choice from a short list, which opens over the field in its own width. */
export function AppDropdownField<T extends string | number | boolean | null>({
  value,
  label,
  isNamed = true,
  hint,
  leadingIcon,
  enabled = true,
  loading = false,
  validate,
  items,
  onChanged,
  reportSameValue = false,
}: AppDropdownFieldProps<T>) {
  const navigator = useNavigator()
  const field = useRef<HTMLButtonElement>(null)
  const selected = items.find((item) => item.value === value)
  const open = async () => {
    if (!field.current || items.length === 0) return
    const width = field.current.offsetWidth
    return navigator.push<AppDropdownItem<T>>(
      () => <DropdownMenu label={label} items={items} selected={selected} width={width} />,
      { kind: 'panel', label, anchor: field.current },
    )
  }
  const choose = useChoice(open, (chosen) => {
    if (chosen.value !== selected?.value || reportSameValue) onChanged(chosen.value)
  })
  return (
    <AppFormField value={value} validate={validate}>
      <AppPickerField
        ref={field}
        aria-haspopup="listbox"
        compact
        isNamed={isNamed}
        label={label}
        valueText={selected?.label}
        hint={hint}
        leadingIcon={leadingIcon}
        trailingIcon={KeyboardArrowDownRounded}
        enabled={enabled && !loading}
        loading={loading}
        onTap={choose}
      />
    </AppFormField>
  )
}

interface DropdownMenuProps<T> {
  label: string
  items: readonly AppDropdownItem<T>[]
  selected: AppDropdownItem<T> | undefined
  width: number
}

function DropdownMenu<T extends string | number | boolean | null>({
  label,
  items,
  selected,
  width,
}: DropdownMenuProps<T>) {
  const close = useClose<AppDropdownItem<T>>()
  return (
    <MenuList
      role="listbox"
      aria-label={label}
      variant="selectedMenu"
      autoFocusItem
      sx={{ width, maxHeight: 360, overflow: 'auto', padding: '8px' }}
    >
      {items.map((item) => {
        const isSelected = item === selected
        return (
          <MenuItem
            key={String(item.value)}
            role="option"
            selected={isSelected}
            aria-selected={isSelected}
            onClick={() => close(item)}
            sx={{ minHeight: 44, gap: '8px', padding: '4px 8px' }}
          >
            <Typography
              component="span"
              variant="bodyMedium"
              noWrap
              sx={({ roles }) => ({
                flex: 1,
                fontWeight: isSelected ? 600 : 400,
                color: isSelected ? roles.primary : roles.onSurface,
              })}
            >
              {item.label}
            </Typography>
            {isSelected && <CheckRounded color="primary" sx={{ fontSize: 20 }} />}
          </MenuItem>
        )
      })}
    </MenuList>
  )
}
