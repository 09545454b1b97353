import AlternateEmailRounded from '@mui/icons-material/AlternateEmailRounded'
import BadgeOutlined from '@mui/icons-material/BadgeOutlined'
import ChatBubbleOutlineRounded from '@mui/icons-material/ChatBubbleOutlineRounded'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import PhoneOutlined from '@mui/icons-material/PhoneOutlined'
import { Box } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { UserProfile } from '@/domain/profile/user_profile'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { AccountTile } from './account_tile'

/** What users can do with the details of their own profile. */
export interface OwnProfileActions {
  editName: () => void
  editUserName: () => void
  editBio: () => void
  openInformation: () => void
}

interface ProfileInfoCardProps {
  profile: UserProfile
  /** Only on the user's own profile. */
  own?: OwnProfileActions & { mobileNumber: string }
  /** Only on the profile of another user. */
  onOpenChat?: () => void
}

/** The details of a profile, such as the name and the bio. */
export function ProfileInfoCard({ profile, own, onOpenChat }: ProfileInfoCardProps) {
  const translate = useTranslate()
  const { isDeleted, name, userName, bio } = profile
  return (
    <Box sx={{ maxWidth: 632, marginInline: 'auto' }}>
      {own && (
        <AccountTile
          icon={PhoneOutlined}
          label={translate.get('label.mobileNumber')}
          value={own.mobileNumber}
          isLeftToRight
        />
      )}
      {onOpenChat && (
        <AccountTile
          icon={ChatBubbleOutlineRounded}
          label={translate.get('label.message')}
          value={translate.get('label.show_messaging_page')}
          onTap={onOpenChat}
        />
      )}
      <AccountTile
        icon={PersonOutlineRounded}
        label={translate.get('label.name')}
        value={isDeleted ? translate.get('label.account_deleted') : name}
        onTap={own?.editName}
      />
      <AccountTile
        {...guideStep('profile.username')}
        icon={AlternateEmailRounded}
        label={translate.get('label.username')}
        value={userName && `@${userName}`}
        isLeftToRight
        onTap={own?.editUserName}
      />
      <AccountTile icon={InfoOutlined} label={translate.get('label.bio')} value={bio} onTap={own?.editBio} />
      {own && (
        <AccountTile
          {...guideStep('profile.info')}
          icon={BadgeOutlined}
          label={translate.get('label.additional_information')}
          onTap={own.openInformation}
        />
      )}
    </Box>
  )
}
