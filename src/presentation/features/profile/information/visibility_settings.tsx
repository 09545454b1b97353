import CloseRounded from '@mui/icons-material/CloseRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import { Box, IconButton, Stack, Switch, type Theme, Tooltip, Typography } from '@mui/material'
import { useId, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import {
  type ProfileInfoField,
  type ProfileVisibility,
  profileInfoFields,
} from '@/domain/profile/profile_visibility'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'

interface VisibilitySettingsProps {
  initial: ProfileVisibility
  /** Called for each change at once. The changes are saved together with the form. */
  onChanged: (visibility: ProfileVisibility) => void
}

/** Lets the user choose which personal details everyone may see. */
export function VisibilitySettings({ initial, onChanged }: VisibilitySettingsProps) {
  const translate = useTranslate()
  const close = useClose()
  const [visibility, setVisibility] = useState(initial)
  const toggle = (field: ProfileInfoField) => {
    const changed = new Set(visibility)
    if (!changed.delete(field)) changed.add(field)
    setVisibility(changed)
    onChanged(changed)
  }
  return (
    <Box sx={sheetStyle}>
      <Box sx={{ display: 'flex', alignItems: 'center', padding: '8px 8px 8px 20px' }}>
        <Typography component="h2" variant="titleLarge" sx={{ flex: 1, fontWeight: 700 }}>
          {translate.get('profile_privacy.title')}
        </Typography>
        <Tooltip title={translate.get('label.close')}>
          <IconButton onClick={() => close()}>
            <CloseRounded />
          </IconButton>
        </Tooltip>
      </Box>
      <Box className="content">
        <Box sx={explanationStyle}>
          <InfoOutlined color="primary" sx={{ fontSize: 20 }} />
          <Typography variant="bodyMedium">{translate.get('profile_privacy.explanation')}</Typography>
        </Box>
        <Stack className="fields" spacing="8px" sx={{ padding: '4px 20px' }}>
          {profileInfoFields.map((field) => (
            <FieldTile
              key={field}
              field={field}
              isPublic={visibility.has(field)}
              onToggle={() => toggle(field)}
            />
          ))}
        </Stack>
        <Typography variant="bodySmall" sx={{ padding: '12px 20px 0', textAlign: 'center' }}>
          {translate.get('profile_privacy.save_with_form')}
        </Typography>
      </Box>
      <SheetHandle isAtFoot />
    </Box>
  )
}

VisibilitySettings.show = (navigator: AppNavigator, label: string, props: VisibilitySettingsProps) =>
  navigator.push(() => <VisibilitySettings {...props} />, { kind: 'topSheet', dismissible: false, label })

interface FieldTileProps {
  field: ProfileInfoField
  isPublic: boolean
  onToggle: () => void
}

const discoveryHints: Partial<Record<ProfileInfoField, TextKey>> = {
  birthDate: 'profile_privacy.age_discovery_hint',
  gender: 'profile_privacy.gender_discovery_hint',
}

function FieldTile({ field, isPublic, onToggle }: FieldTileProps) {
  const translate = useTranslate()
  const titleId = useId()
  const hint = discoveryHints[field]
  return (
    <Box
      component="label"
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '12px',
        padding: '8px 16px',
        borderRadius: '16px',
        backgroundColor: roles.surfaceContainer,
      })}
    >
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography id={titleId} component="div" variant="titleSmall">
          {translate.get(`profile_privacy.field_${field}`)}
        </Typography>
        <Typography component="div" variant="bodySmall">
          {translate.get(isPublic ? 'profile_privacy.public' : 'profile_privacy.restricted')}
        </Typography>
        {hint && (
          <Typography component="div" variant="bodySmall">
            {translate.get(hint)}
          </Typography>
        )}
      </Box>
      {/* When it is on, only the user and their coach see the detail. */}
      <Switch checked={!isPublic} onChange={onToggle} slotProps={{ input: { 'aria-labelledby': titleId } }} />
    </Box>
  )
}

const sheetStyle = {
  display: 'flex',
  flexDirection: 'column',
  height: '85dvh',
  paddingTop: 'env(safe-area-inset-top)',
  containerType: 'inline-size',
  // Only the list of details scrolls or, on short screens, everything below the title.
  '& .content': { display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 },
  '& .fields': { flex: 1, minHeight: 0, overflow: 'auto' },
  '@media (height < 40rem)': {
    '& .content': { display: 'block', overflow: 'auto' },
    '& .fields': { overflow: 'visible' },
  },
} as const

const explanationStyle = ({ roles }: Theme) => ({
  display: 'flex',
  gap: '12px',
  margin: '4px 20px 8px',
  padding: '16px',
  borderRadius: '16px',
  backgroundColor: roles.surfaceContainerHigh,
})
