import BlockRounded from '@mui/icons-material/BlockRounded'
import LockOpenRounded from '@mui/icons-material/LockOpenRounded'
import PersonOffOutlined from '@mui/icons-material/PersonOffOutlined'
import { Button } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { ProfileNotice } from './profile_notice'

interface ProfileUnavailableViewProps {
  isBlocked: boolean
  onToggleBlock: () => void
}

/** Shown in place of the profile of a user who has blocked the account. */
export function ProfileUnavailableView({ isBlocked, onToggleBlock }: ProfileUnavailableViewProps) {
  const translate = useTranslate()
  return (
    <ProfileNotice
      icon={PersonOffOutlined}
      title={translate.get('label.profile_unavailable')}
      description={translate.get('label.profile_unavailable_description')}
    >
      <Button
        ref={useAimedAt(isBlocked)}
        variant="filled"
        startIcon={isBlocked ? <LockOpenRounded /> : <BlockRounded />}
        onClick={onToggleBlock}
      >
        {translate.get(isBlocked ? 'label.unblock' : 'label.block')}
      </Button>
    </ProfileNotice>
  )
}
