import ArchiveOutlined from '@mui/icons-material/ArchiveOutlined'
import EditOutlined from '@mui/icons-material/EditOutlined'
import VerifiedUserOutlined from '@mui/icons-material/VerifiedUserOutlined'
import { List, ListItemButton, ListItemIcon, ListItemText } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'

const actions = [
  { name: 'edit', icon: EditOutlined, text: 'financial.edit_bank' },
  { name: 'verify', icon: VerifiedUserOutlined, text: 'financial.verify_bank' },
  { name: 'archive', icon: ArchiveOutlined, text: 'financial.archive_bank' },
] as const

type BankAction = (typeof actions)[number]['name']

/** The menu of a bank account. Closes with the chosen action. */
export function BankActionSheet() {
  const translate = useTranslate()
  const close = useClose<BankAction>()
  return (
    <>
      <SheetHandle />
      <List sx={{ padding: '0 8px calc(16px + env(safe-area-inset-bottom))' }}>
        {actions.map(({ name, icon: Icon, text }) => (
          <ListItemButton key={name} onClick={() => close(name)}>
            <ListItemIcon>
              <Icon />
            </ListItemIcon>
            <ListItemText primary={translate.get(text)} />
          </ListItemButton>
        ))}
      </List>
    </>
  )
}

/** `label`: the name of the bank account. */
BankActionSheet.show = (navigator: AppNavigator, label: string) =>
  navigator.push<BankAction>(() => <BankActionSheet />, { kind: 'sheet', label })
