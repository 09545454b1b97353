import BloodtypeOutlined from '@mui/icons-material/BloodtypeOutlined'
import CakeOutlined from '@mui/icons-material/CakeOutlined'
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import HeightRounded from '@mui/icons-material/HeightRounded'
import MonitorWeightOutlined from '@mui/icons-material/MonitorWeightOutlined'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import PlaceOutlined from '@mui/icons-material/PlaceOutlined'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import WcRounded from '@mui/icons-material/WcRounded'
import { Box, IconButton, type SvgIcon, type Theme, Tooltip, Typography } from '@mui/material'
import { formatNumber } from '@/core/formats/format_number'
import { type Translate, useTranslate } from '@/core/texts/translate'
import type { VisibleProfile } from '@/domain/profile/visible_profile'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { InfoRow, ProfileSection } from './profile_section'

interface SupplementaryProfileCardProps {
  details: VisibleProfile | null
  isUnavailable: boolean
  /** The viewer is the user or their coach, and also sees which details are missing. */
  showsAll: boolean
  onRetry: () => void
}

/** The personal details, as far as the viewer may see them. */
export function SupplementaryProfileCard({
  details,
  isUnavailable,
  showsAll,
  onRetry,
}: SupplementaryProfileCardProps) {
  const translate = useTranslate()
  const isComplete = !isUnavailable && (showsAll || details?.canViewPrivate === true)
  const rows = rowsOf(details, translate).filter(({ value }) => isComplete || value)
  if (rows.length === 0 && !isUnavailable) return null
  const retry = translate.get('label.try_again')
  return (
    <ProfileSection title={translate.get('label.additional_information')}>
      {isUnavailable && (
        <InfoRow
          icon={CloudOffRounded}
          title={translate.get('profile_privacy.unavailable')}
          trailing={
            <Tooltip title={retry}>
              <IconButton aria-label={retry} onClick={onRetry}>
                <RefreshRounded />
              </IconButton>
            </Tooltip>
          }
        />
      )}
      <Box sx={{ containerType: 'inline-size' }}>
        <Box component="dl" sx={gridStyle}>
          {rows.map(({ field, value, icon: Icon }) => (
            <Box key={field} sx={tileStyle}>
              <Typography component="dt" variant="labelSmall">
                <Icon sx={iconStyle} />
                {translate.get(`profile_privacy.field_${field}`)}
              </Typography>
              <WrittenText component="dd" variant="bodyMedium" sx={valueStyle}>
                {value || translate.get('profile_privacy.not_entered')}
              </WrittenText>
            </Box>
          ))}
        </Box>
      </Box>
    </ProfileSection>
  )
}

const gridStyle = {
  display: 'grid',
  gap: '12px',
  margin: '8px 0 0',
  '@container (width >= 420px)': { gridTemplateColumns: '1fr 1fr' },
  '@container (width >= 720px)': { gridTemplateColumns: '1fr 1fr 1fr' },
} as const

const tileStyle = { position: 'relative', minWidth: 0, paddingLeft: '36px' } as const

const iconStyle = ({ roles }: Theme) =>
  ({ position: 'absolute', left: 0, top: 'calc(50% - 12px)', color: roles.primary }) as const

const valueStyle = { margin: 0, overflowWrap: 'anywhere' } as const

type Field = 'fullName' | 'birthDate' | 'gender' | 'location' | 'height' | 'weight' | 'bloodType'

function rowsOf(
  details: VisibleProfile | null,
  translate: Translate,
): { field: Field; value: string | null | undefined; icon: typeof SvgIcon }[] {
  const { age, gender, heightCm, weightKg } = details ?? {}
  const number = (value: number) => formatNumber(value, translate.language)
  return [
    { field: 'fullName', value: details?.fullName, icon: PersonOutlineRounded },
    {
      field: 'birthDate',
      value: age != null ? translate.get('label.years', { n: age }) : null,
      icon: CakeOutlined,
    },
    { field: 'gender', value: gender && translate.getByName(`label.gender_${gender}`), icon: WcRounded },
    {
      field: 'location',
      value: [details?.country, details?.province, details?.city].filter(Boolean).join(' · '),
      icon: PlaceOutlined,
    },
    {
      field: 'height',
      value: heightCm != null ? `${number(heightCm)} ${translate.get('profile_privacy.cm')}` : null,
      icon: HeightRounded,
    },
    {
      field: 'weight',
      value: weightKg != null ? `${number(weightKg)} ${translate.get('profile_privacy.kg')}` : null,
      icon: MonitorWeightOutlined,
    },
    { field: 'bloodType', value: details?.bloodType, icon: BloodtypeOutlined },
  ]
}
