import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import GroupsRounded from '@mui/icons-material/GroupsRounded'
import ScheduleRounded from '@mui/icons-material/ScheduleRounded'
import StarOutlineRounded from '@mui/icons-material/StarOutlineRounded'
import StarRounded from '@mui/icons-material/StarRounded'
import { Button, type SvgIcon, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { toCalendarDate } from '@/core/formats/format_date'
import { formatNumber } from '@/core/formats/format_number'
import type { TextKey } from '@/core/texts/text_table'
import { type Translate, useTranslate } from '@/core/texts/translate'
import type { RelationshipHistoryKind } from '@/domain/sports_profile/sports_profile_actions'
import type { SportsRoleInformation } from '@/domain/sports_profile/sports_workspace_profile'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { sportsCollaborationDuration } from '../history/collaboration_duration'
import { InfoRow, ProfileSection } from './profile_section'

interface RoleStatisticsProps {
  role: WorkspaceRoleType
  information: SportsRoleInformation
  isSelf: boolean
  onOpenHistory: (kind: RelationshipHistoryKind, title: TextKey) => void
  onRenew: () => void
  /** The button with which the viewer rates the user. */
  rating: ReactNode
}

/** What the service says about a user in one role, such as the rating and the number of athletes. */
export function RoleStatistics({
  role,
  information,
  isSelf,
  onOpenHistory,
  onRenew,
  rating,
}: RoleStatisticsProps) {
  const translate = useTranslate()
  const { language } = translate
  const { activatedAt, activeCount, formerCount, totalCount, canViewDetails, durationSeconds } = information
  const ratings = describeRating(translate, information)
  const counts: [number | null, RelationshipHistoryKind, TextKey][] = [
    [activeCount, 'active', 'sports.history.active_athletes'],
    [
      formerCount,
      'former',
      role === 'mentor' ? 'sports.history.former_athletes' : 'sports.history.former_coaches',
    ],
    [totalCount, 'combined', 'sports.history.all_athletes'],
  ]
  return (
    <ProfileSection title={translate.get('sports.profile.statistics')}>
      {activatedAt && (
        <InfoRow
          icon={CalendarMonthOutlined}
          title={translate.get('sports.profile.membership_date')}
          value={toCalendarDate(activatedAt, language)}
        />
      )}
      {ratings && <InfoRow title={translate.get('label.rating')} {...ratings} />}
      {counts.map(
        ([count, kind, title]) =>
          count !== null && (
            <InfoRow
              key={kind}
              icon={GroupsRounded}
              title={translate.get(title)}
              value={formatNumber(count, language, { grouped: true })}
              onTap={canViewDetails ? () => onOpenHistory(kind, title) : undefined}
            />
          ),
      )}
      {(formerCount === null || !canViewDetails) && (
        <Typography variant="bodySmall" sx={{ paddingBlock: '8px' }}>
          {translate.get(
            formerCount === null
              ? 'sports.history.statistics_restricted'
              : 'sports.history.details_restricted',
          )}
        </Typography>
      )}
      {durationSeconds !== null && (
        <InfoRow
          icon={ScheduleRounded}
          title={translate.get('sports.history.duration')}
          value={sportsCollaborationDuration(translate, durationSeconds)}
        />
      )}
      {!isSelf && rating}
      {isSelf && information.subscriptionActive === false && (
        <>
          <Typography variant="bodyMedium" sx={{ marginBlock: '8px' }}>
            {translate.get('sports.subscription.read_only')}
          </Typography>
          <Button variant="filled" onClick={onRenew}>
            {translate.get('sports.subscription.renew')}
          </Button>
        </>
      )}
    </ProfileSection>
  )
}

function describeRating(
  translate: Translate,
  { ratingStatus, ratingAverage, ratingCount }: SportsRoleInformation,
): { icon: typeof SvgIcon; value: string } | null {
  switch (ratingStatus) {
    case 'available': {
      if (ratingAverage === null || ratingCount === null) return null
      const average = formatNumber(ratingAverage, translate.language, { decimals: 1 })
      return { icon: StarRounded, value: `${average} (${formatNumber(ratingCount, translate.language)})` }
    }
    case 'insufficient':
      return { icon: StarOutlineRounded, value: translate.get('sports.rating.insufficient') }
    case 'unrated':
      return { icon: StarOutlineRounded, value: translate.get('label.no_ratings') }
    default:
      return null
  }
}
