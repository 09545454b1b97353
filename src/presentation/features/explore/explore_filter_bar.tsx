import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import KeyboardArrowDownRounded from '@mui/icons-material/KeyboardArrowDownRounded'
import TuneRounded from '@mui/icons-material/TuneRounded'
import { Box, ButtonBase, Chip, Typography } from '@mui/material'
import { formatNumber } from '@/core/formats/format_number'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { countActive, type ExploreChoices, exploreSorts } from './explore_choices'

interface ExploreFilterBarProps {
  choices: ExploreChoices
  onOpen: () => void
  onClear: () => void
}

/** Shows how many filters are active, and names most of them. A tap opens the sheet in which they can be changed. */
export function ExploreFilterBar({ choices, onOpen, onClear }: ExploreFilterBarProps) {
  const translate = useTranslate()
  const active = countActive(choices)
  const labels = labelsOf(choices, translate)
  return (
    <Box
      {...guideStep('explore.filters')}
      sx={({ roles }) => ({ borderRadius: '16px', backgroundColor: roles.surfaceContainerLow })}
    >
      <ButtonBase
        aria-haspopup="dialog"
        onClick={onOpen}
        sx={{ width: '100%', gap: '12px', padding: '12px', borderRadius: '16px', textAlign: 'start' }}
      >
        <IconBadge
          icon={TuneRounded}
          size={44}
          radius={12}
          sx={({ roles }) =>
            active === 0
              ? { backgroundColor: roles.surfaceContainerHighest, color: roles.onSurfaceVariant }
              : {}
          }
        />
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography variant="titleSmall" sx={{ fontWeight: 700 }}>
            {translate.get('label.explore_filters')}
          </Typography>
          <Typography variant="bodySmall" noWrap sx={{ color: 'text.secondary' }}>
            {active === 0
              ? translate.get('label.filter_results_hint')
              : translate.get('label.active_filters', { n: active })}
          </Typography>
        </Box>
        <KeyboardArrowDownRounded />
      </ButtonBase>
      {active > 0 && (
        <Box sx={{ display: 'flex', gap: '8px', overflowX: 'auto', padding: '0 12px 12px' }}>
          {labels.map((label) => (
            <Chip
              key={label}
              size="small"
              color="primary"
              icon={<CheckRounded />}
              label={label}
              onClick={onOpen}
            />
          ))}
          <Chip
            size="small"
            variant="outlined"
            icon={<CloseRounded />}
            label={translate.get('label.reset')}
            onClick={onClear}
          />
        </Box>
      )}
    </Box>
  )
}

function labelsOf(choices: ExploreChoices, translate: Translate): string[] {
  const { role, gender, minAge, maxAge, city, province, country, sort } = choices
  const age = (years: number | null) => (years === null ? '…' : formatNumber(years, translate.language))
  const place = city ?? province ?? country
  return [
    role && translate.get(`label.${role}`),
    gender && translate.get(`label.gender_${gender}`),
    (minAge !== null || maxAge !== null) && `${age(minAge)} - ${age(maxAge)}`,
    place?.name,
    sort !== 'random' && translate.get(exploreSorts[sort].label),
  ].filter((label) => typeof label === 'string')
}
