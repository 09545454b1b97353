import CheckRounded from '@mui/icons-material/CheckRounded'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import { MenuItem, MenuList, type SvgIcon, Typography } from '@mui/material'
import { useRef } from 'react'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { AppFormField, type FormValue } from './app_form_field'
import { AppPickerField } from './app_picker_field'

export interface AppDropdownItem<T> {
  /** Null for an item that means "no choice", such as a filter that lets everything through. */
  value: T
  label: string
}

interface AppDropdownFieldProps<T> extends FormValue<T | null> {
  /** If no item has this value, nothing is selected. */
  value: T | null
  label: string
  /** False if a heading above the field already shows its label. */
  isNamed?: boolean
  hint: string
  leadingIcon?: typeof SvgIcon
  enabled?: boolean
  loading?: boolean
  items: readonly AppDropdownItem<T>[]
  onChanged: (value: T) => void
  /** Calls `onChanged` even for the item that is already selected. */
  reportSameValue?: boolean
}

/** Lets the user choose an item from a short menu, which opens over the field and is as wide. */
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
