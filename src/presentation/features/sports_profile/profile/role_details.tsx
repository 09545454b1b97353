import EmojiEventsOutlined from '@mui/icons-material/EmojiEventsOutlined'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import ShortTextRounded from '@mui/icons-material/ShortTextRounded'
import WorkspacePremiumOutlined from '@mui/icons-material/WorkspacePremiumOutlined'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { experienceSince, type SportsRoleDetails } from '@/domain/sports_profile/sports_workspace_profile'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { deviceTime } from '@/platform/calendar/device_time'
import { YearBadge } from '../year_badge'
import { InfoRow, ProfileSection } from './profile_section'

interface RoleDetailsProps {
  role: WorkspaceRoleType
  details: SportsRoleDetails
}

/** What users have written about themselves as an athlete or as a coach. */
export function RoleDetails({ role, details }: RoleDetailsProps) {
  const translate = useTranslate()
  const { headline, experienceStartedAt, honors } = details
  const isMentor = role === 'mentor'
  return (
    <>
      <ProfileSection title={translate.get(isMentor ? 'label.mentor_snapshot' : 'label.member_snapshot')}>
        {headline && (
          <InfoRow icon={ShortTextRounded} title={translate.get('label.headline')} value={headline} />
        )}
        <InfoRow
          icon={isMentor ? WorkspacePremiumOutlined : HistoryRounded}
          title={translate.get(isMentor ? 'label.coaching_experience' : 'label.sports_experience')}
          value={describeExperience(translate, experienceStartedAt)}
        />
      </ProfileSection>
      {honors.length > 0 && (
        <ProfileSection title={translate.get('label.honors')}>
          {honors.map(({ title, description, year }, index) => (
            <InfoRow
              // biome-ignore lint/suspicious/noArrayIndexKey: two honours can be the same
              key={index}
              icon={EmojiEventsOutlined}
              title={title}
              value={description}
              trailing={year !== null && <YearBadge year={year} />}
            />
          ))}
        </ProfileSection>
      )}
    </>
  )
}

function describeExperience(translate: Translate, start: Date | null): string {
  if (!start) return translate.get('label.not_available')
  const experience = experienceSince(start, deviceTime())
  return experience ? translate.get(experience.unit, { n: experience.n }) : translate.get('label.new')
}
