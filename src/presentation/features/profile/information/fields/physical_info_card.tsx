import BloodtypeOutlined from '@mui/icons-material/BloodtypeOutlined'
import CloseRounded from '@mui/icons-material/CloseRounded'
import HeightRounded from '@mui/icons-material/HeightRounded'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import MonitorHeartOutlined from '@mui/icons-material/MonitorHeartOutlined'
import ScaleOutlined from '@mui/icons-material/ScaleOutlined'
import { Box, Stack } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { type BloodType, bloodTypes } from '@/domain/profile/blood_type'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import { NumberField } from '@/presentation/shared/forms/number_field'
import { AppSectionHeader } from '@/presentation/shared/layout/app_section_header'
import { showWheelPickerSheet } from '@/presentation/shared/pickers/wheel_picker_sheet'
import { readNumber } from '../profile_info_form'
import type { InfoFieldsProps } from '../use_info_editor'

const findNumberError = (text: string) =>
  text.trim() === '' || readNumber(text) !== null ? null : 'label.invalid_number'

const bloodTypeLabels: Record<BloodType, TextKey> = {
  'A+': 'label.blood_type_a_positive',
  'A-': 'label.blood_type_a_negative',
  'B+': 'label.blood_type_b_positive',
  'B-': 'label.blood_type_b_negative',
  'AB+': 'label.blood_type_ab_positive',
  'AB-': 'label.blood_type_ab_negative',
  'O+': 'label.blood_type_o_positive',
  'O-': 'label.blood_type_o_negative',
}

/** The physical details that a coach wants to know: height, weight and blood type. */
export function PhysicalInfoCard({ form, change, enabled }: InfoFieldsProps) {
  const translate = useTranslate()
  return (
    <AppFormCard>
      <Stack spacing="1rem">
        <AppSectionHeader
          icon={MonitorHeartOutlined}
          title={translate.get('label.physical_information')}
          subtitle={translate.get('label.physical_information_hint')}
        />
        <Box
          sx={{
            display: 'grid',
            gridTemplateColumns: 'repeat(auto-fit, minmax(9em, 1fr))',
            gap: '1rem 12px',
          }}
        >
          <NumberField
            label={translate.get('label.height_cm')}
            leadingIcon={HeightRounded}
            value={form.heightCm}
            onChanged={(heightCm) => change({ heightCm })}
            validate={findNumberError}
            enabled={enabled}
            isWhole
            maxLength={3}
          />
          <NumberField
            label={translate.get('label.weight_kg')}
            leadingIcon={ScaleOutlined}
            value={form.weightKg}
            onChanged={(weightKg) => change({ weightKg })}
            validate={findNumberError}
            enabled={enabled}
            maxLength={6}
          />
        </Box>
        <BloodTypeField
          value={form.bloodType}
          onChanged={(bloodType) => change({ bloodType })}
          enabled={enabled}
        />
      </Stack>
    </AppFormCard>
  )
}

interface BloodTypeFieldProps {
  value: BloodType | null
  onChanged: (bloodType: BloodType | null) => void
  enabled: boolean
}

/** A tap opens the choice of a blood type or, if one is selected, clears it. */
function BloodTypeField({ value, onChanged, enabled }: BloodTypeFieldProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const label = translate.get('label.blood_type')
  const choose = useChoice(
    () =>
      showWheelPickerSheet(navigator, {
        icon: BloodtypeOutlined,
        title: label,
        options: bloodTypes.map((type) => ({ value: type, label: translate.get(bloodTypeLabels[type]) })),
      }),
    onChanged,
  )
  return (
    <AppPickerField
      aria-haspopup={value ? undefined : 'dialog'}
      label={label}
      hint={label}
      valueText={value && translate.get(bloodTypeLabels[value])}
      leadingIcon={BloodtypeOutlined}
      trailingIcon={value ? CloseRounded : KeyboardArrowDownRounded}
      enabled={enabled}
      onTap={value ? () => onChanged(null) : choose}
    />
  )
}
