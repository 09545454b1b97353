import PrivacyTipOutlined from '@mui/icons-material/PrivacyTipOutlined'
import { IconButton, Tooltip } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { ProfileVisibility } from '@/domain/profile/profile_visibility'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { VisibilitySettings } from './visibility_settings'

interface PrivacyButtonProps {
  value: ProfileVisibility
  onChanged: (visibility: ProfileVisibility) => void
  enabled: boolean
}

/** Opens the settings that say who may see which personal detail. */
export function PrivacyButton({ value, onChanged, enabled }: PrivacyButtonProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const title = translate.get('profile_privacy.title')
  const open = () => VisibilitySettings.show(navigator, title, { initial: value, onChanged })
  return (
    <Tooltip title={title}>
      <span>
        <IconButton
          {...guideStep('profileInfo.privacy')}
          aria-label={title}
          disabled={!enabled}
          onClick={open}
          sx={{
            // The visible background is smaller than the touch area.
            border: '4px solid transparent',
            // `rgb(from currentcolor …)` would be black in Chrome 119.
            backgroundColor: 'color-mix(in srgb, currentcolor 12%, transparent)',
            backgroundClip: 'padding-box',
          }}
        >
          <PrivacyTipOutlined />
        </IconButton>
      </span>
    </Tooltip>
  )
}
