import BadgeOutlined from '@mui/icons-material/BadgeOutlined'
import GppGoodOutlined from '@mui/icons-material/GppGoodOutlined'
import LocationOnOutlined from '@mui/icons-material/LocationOnOutlined'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import VerifiedRounded from '@mui/icons-material/VerifiedRounded'
import { Button, Divider, IconButton, Stack, Tooltip, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { isNationalId } from '@/domain/profile/national_id'
import type { UserProfileInfo } from '@/domain/profile/user_profile_info'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { CodeFormatter } from '@/presentation/shared/forms/code_formatter'
import { AppSectionHeader } from '@/presentation/shared/layout/app_section_header'
import { DateWheelPicker } from '@/presentation/shared/pickers/date_wheel_picker'
import type { PlaceChoiceCubit } from '@/presentation/shared/places/place_choice_cubit'
import { PlaceFields } from '@/presentation/shared/places/place_fields'
import type { InfoFieldsProps } from '../use_info_editor'
import { GenderSelector } from './gender_selector'

const nationalIdFormatter = new CodeFormatter(10)

interface IdentityCardProps extends InfoFieldsProps {
  info: UserProfileInfo
  place: PlaceChoiceCubit
  onVerify: () => void
}

/** The personal details that say who the user is and where they live. */
export function IdentityCard({ form, change, enabled, info, place, onVerify }: IdentityCardProps) {
  const translate = useTranslate()
  const isSameId = form.nationalId === (info.nationalId ?? '')
  const isVerified = info.isNationalIdVerified && isSameId
  const VerifyIcon = isVerified ? VerifiedRounded : GppGoodOutlined
  return (
    <AppFormCard>
      <Stack spacing="1rem">
        <AppSectionHeader
          icon={PersonOutlineRounded}
          title={translate.get('label.identity_information')}
          subtitle={translate.get('label.identity_information_hint')}
        />
        <AppTextField
          label={translate.get('label.full_name')}
          hint={translate.get('label.full_name_hint')}
          leadingIcon={BadgeOutlined}
          value={form.fullName}
          onChanged={(fullName) => change({ fullName })}
          enabled={enabled}
          maxLength={80}
          name="name"
          autoComplete="name"
          autoCapitalize="words"
        />
        <AppTextField
          label={translate.get('financial.national_id')}
          leadingIcon={BadgeOutlined}
          value={form.nationalId}
          onChanged={(nationalId) => change({ nationalId })}
          validate={(digits) =>
            digits === '' || isNationalId(digits) ? null : 'financial.invalid_national_id'
          }
          enabled={enabled}
          formatter={nationalIdFormatter}
          dir="ltr"
          inputMode="numeric"
          autoComplete="off"
          trailing={
            <Tooltip
              title={translate.get(isVerified ? 'financial.status.Verified' : 'financial.verify_national_id')}
            >
              <IconButton disabled={!enabled} onClick={onVerify}>
                <VerifyIcon color={isVerified ? 'primary' : 'inherit'} />
              </IconButton>
            </Tooltip>
          }
        />
        {info.isNationalIdVerified && !isSameId && (
          <Typography variant="bodySmall">{translate.get('financial.identity_change_hint')}</Typography>
        )}
        <div>
          <DateWheelPicker
            labelKey="label.birth_date"
            value={form.birthDate}
            // The year picker begins 25 years ago, because many users are about 25, and none was born this year.
            yearsBack={25}
            onChanged={(birthDate) => change({ birthDate })}
            enabled={enabled}
          />
          {form.birthDate && (
            <Button disabled={!enabled} onClick={() => change({ birthDate: null })}>
              {translate.get('profile_privacy.clear_birth_date')}
            </Button>
          )}
        </div>
        <GenderSelector value={form.gender} onChanged={(gender) => change({ gender })} enabled={enabled} />
        <Divider />
        <AppSectionHeader
          icon={LocationOnOutlined}
          title={translate.get('label.location')}
          subtitle={translate.get('label.location_profile_hint')}
        />
        <PlaceFields place={place} enabled={enabled} />
      </Stack>
    </AppFormCard>
  )
}
