import BadgeOutlined from '@mui/icons-material/BadgeOutlined'
import ManageAccountsOutlined from '@mui/icons-material/ManageAccountsOutlined'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import { Button } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { ProfileNotice } from './profile_notice'

interface ProfileEmptyViewProps {
  /** Only on the user's own profile. */
  onOpenInformation?: () => void
  onRetry: () => void
}

/** Shown if the profile is not stored on this device, and the service has not returned it either. */
export function ProfileEmptyView({ onOpenInformation, onRetry }: ProfileEmptyViewProps) {
  const translate = useTranslate()
  const [icon, title, description] = onOpenInformation
    ? ([
        ManageAccountsOutlined,
        'label.complete_profile_title',
        'label.profile_empty_self_description',
      ] as const)
    : ([PersonOutlineRounded, 'label.profile_not_found', 'label.profile_not_found_description'] as const)
  return (
    <ProfileNotice icon={icon} title={translate.get(title)} description={translate.get(description)}>
      {onOpenInformation && (
        <Button variant="filled" startIcon={<BadgeOutlined />} onClick={onOpenInformation}>
          {translate.get('label.edit_profile_information')}
        </Button>
      )}
      <RetryButton variant="outlined" startIcon={<RefreshRounded />} onRetry={onRetry} />
    </ProfileNotice>
  )
}
