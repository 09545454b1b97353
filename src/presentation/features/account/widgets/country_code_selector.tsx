import CheckRounded from '@mui/icons-material/CheckRounded'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import { Box, ButtonBase, MenuItem, MenuList } from '@mui/material'
import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { DialCodeChip } from './dial_code_chip'

interface CountryCodeSelectorProps {
  selected: string
  /** The labels of the dial codes, in the order of the menu. */
  countries: ReadonlyMap<string, string>
  enabled: boolean
  onChanged: (dialCode: string) => void
}

/** Lets the user choose a country, and with it the dial code of the phone number. */
export function CountryCodeSelector({ selected, countries, enabled, onChanged }: CountryCodeSelectorProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const control = useRef<HTMLButtonElement>(null)
  const choose = useChoice(
    () =>
      navigator.push<string>(
        () => <CountryMenu selected={selected} countries={countries} width={control.current?.offsetWidth} />,
        { kind: 'panel', label: translate.get('label.country'), anchor: control.current ?? undefined },
      ),
    (dialCode) => dialCode !== selected && onChanged(dialCode),
  )
  return (
    <ButtonBase
      ref={control}
      disabled={!enabled}
      aria-haspopup="menu"
      aria-label={`${translate.get('label.country')} ${countries.get(selected) ?? ''} ${selected}`}
      onClick={choose}
      sx={({ roles, typography }) => ({
        ...typography.bodyLarge,
        display: 'flex',
        gap: '12px',
        width: '100%',
        minHeight: 56,
        padding: '8px 16px',
        border: `1px solid ${withAlpha(roles.outline, 0.4)}`,
        borderRadius: '12px',
        textAlign: 'start',
        '&.Mui-disabled': { opacity: 0.72 },
      })}
    >
      <CountryLabel label={countries.get(selected) ?? ''} dialCode={selected} />
      <KeyboardArrowDownRounded sx={({ roles }) => ({ color: roles.onSurfaceVariant })} />
    </ButtonBase>
  )
}

interface CountryMenuProps extends Pick<CountryCodeSelectorProps, 'selected' | 'countries'> {
  width: number | undefined
}

function CountryMenu({ selected, countries, width }: CountryMenuProps) {
  const close = useClose<string>()
  return (
    <MenuList variant="selectedMenu" autoFocusItem sx={{ width }}>
      {[...countries].map(([dialCode, label]) => (
        <MenuItem
          key={dialCode}
          selected={dialCode === selected}
          onClick={() => close(dialCode)}
          sx={{ gap: '12px' }}
        >
          <CountryLabel label={label} dialCode={dialCode} />
          {dialCode === selected && <CheckRounded />}
        </MenuItem>
      ))}
    </MenuList>
  )
}

function CountryLabel({ label, dialCode }: { label: string; dialCode: string }) {
  return (
    <>
      <Box
        component="span"
        sx={{ flex: 1, minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}
      >
        {label}
      </Box>
      <DialCodeChip dialCode={dialCode} />
    </>
  )
}
