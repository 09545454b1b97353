import CakeOutlined from '@mui/icons-material/CakeOutlined'
import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import FemaleRounded from '@mui/icons-material/FemaleRounded'
import GroupOutlined from '@mui/icons-material/GroupOutlined'
import MaleRounded from '@mui/icons-material/MaleRounded'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import SchoolOutlined from '@mui/icons-material/SchoolOutlined'
import { Box, ButtonBase, type SvgIcon, Typography } from '@mui/material'
import { memo } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { type Translate, useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { primaryRoleOf, type SearchUser } from '@/domain/explore/search_user'
import { experienceSince } from '@/domain/sports_profile/sports_workspace_profile'
import { deviceTime } from '@/platform/calendar/device_time'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { ProfileIdentity } from '@/presentation/shared/profile/identity/profile_identity'

interface FoundPersonProps {
  person: SearchUser
  onTap: (person: SearchUser) => void
}

interface FoundPersonRowProps extends FoundPersonProps {
  /** Hides a detail by which the list is filtered, because it is the same for everybody. */
  hidesRole: boolean
  hidesGender: boolean
}

const genderIcons = { female: FemaleRounded, male: MaleRounded, unknown: PersonOutlineRounded }

/** A person in the list view, with their details. */
export const FoundPersonRow = memo(({ person, onTap, hidesRole, hidesGender }: FoundPersonRowProps) => {
  const translate = useTranslate()
  const { userId, userName, gender, age } = person
  const role = hidesRole ? null : primaryRoleOf(person)
  const bio = person.bio?.trim()
  const sports = sportsOf(person, translate)
  return (
    <ButtonBase
      {...guideStep('explore.person')}
      onClick={() => onTap(person)}
      sx={({ roles }) => ({
        width: '100%',
        justifyContent: 'start',
        textAlign: 'start',
        gap: '12px',
        padding: '12px',
        borderRadius: '16px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <ProfileIdentity userId={userId} avatarSize={56} showWorkspace>
        {(avatar, names) => (
          <Box sx={{ display: 'flex', gap: '12px', minWidth: 0, width: '100%', alignItems: 'center' }}>
            {avatar}
            <Box sx={{ minWidth: 0, flex: 1 }}>
              <Box
                sx={{ display: 'flex', gap: '8px', alignItems: 'baseline', justifyContent: 'space-between' }}
              >
                {names}
                {userName && (
                  <Typography variant="bodySmall" dir="ltr" noWrap sx={{ color: 'text.secondary' }}>
                    @{userName}
                  </Typography>
                )}
              </Box>
              {sports && <Typography variant="labelMedium">{sports}</Typography>}
              {bio && (
                <WrittenText variant="bodySmall" sx={twoLines}>
                  {bio}
                </WrittenText>
              )}
              {(role || (gender && !hidesGender) || age !== null) && (
                <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '4px', marginTop: '6px' }}>
                  {role && <Tag icon={roleIcon(role)} label={translate.get(`label.${role}`)} />}
                  {gender && !hidesGender && (
                    <Tag icon={genderIcons[gender]} label={translate.get(`label.gender_${gender}`)} />
                  )}
                  {age !== null && <Tag icon={CakeOutlined} label={formatNumber(age, translate.language)} />}
                </Box>
              )}
            </Box>
            <ChevronRightRounded sx={mirroredIcon} />
          </Box>
        )}
      </ProfileIdentity>
    </ButtonBase>
  )
})

/** A person in the grid view, shown as a large photo. */
export const FoundPersonTile = memo(({ person, onTap }: FoundPersonProps) => {
  const translate = useTranslate()
  const { userId, gender, age } = person
  const role = primaryRoleOf(person)
  return (
    <ButtonBase
      {...guideStep('explore.person')}
      onClick={() => onTap(person)}
      sx={{
        position: 'relative',
        width: '100%',
        aspectRatio: '0.72',
        borderRadius: '16px',
        overflow: 'hidden',
        textAlign: 'start',
        '& .MuiTypography-root': { color: '#fff' },
      }}
    >
      <ProfileIdentity
        userId={userId}
        avatarSize={320}
        avatarRadius="16px"
        nameVariant="labelLarge"
        showWorkspace
        subtitle={
          <Typography component="div" variant="labelSmall" noWrap>
            {sportsOf(person, translate, true)}
          </Typography>
        }
      >
        {(avatar, names) => (
          <Box sx={{ position: 'absolute', inset: 0, '& > :first-of-type': wholeTile }}>
            {avatar}
            <Box
              sx={{
                position: 'absolute',
                insetInline: 6,
                top: 6,
                display: 'flex',
                flexWrap: 'wrap',
                gap: '4px',
              }}
            >
              {role && <Badge icon={roleIcon(role)} label={translate.get(`label.${role}`)} />}
              {gender && <Badge icon={genderIcons[gender]} label={translate.get(`label.gender_${gender}`)} />}
              {age !== null && <Badge icon={CakeOutlined} text={formatNumber(age, translate.language)} />}
            </Box>
            <Box sx={namesStyle}>{names}</Box>
          </Box>
        )}
      </ProfileIdentity>
    </ButtonBase>
  )
})

/** Makes the avatar fill the tile instead of keeping its own size. */
const wholeTile = { width: '100% !important', height: '100% !important', fontSize: '2.5rem !important' }

/** The shade behind the names: dark enough for white text on a white photo, even with a large font size. */
const namesStyle = {
  position: 'absolute',
  inset: 'auto 0 0',
  padding: '56px 8px 6px',
  background: 'linear-gradient(transparent, #0004 24px, #0009 56px, #000b)',
  color: '#fff',
} as const

const twoLines = {
  ...atMostLines(2),
  color: 'text.secondary',
}

const roleIcon = (role: 'member' | 'mentor') => (role === 'mentor' ? SchoolOutlined : GroupOutlined)

/** Returns "★ 4.3 (12) · 6 years of experience", or the part of it that is known. `isShort`: ends with "6 years". */
function sportsOf(
  { ratingAverage, ratingCount, experienceStartedAt }: SearchUser,
  translate: Translate,
  isShort = false,
): string {
  const { language } = translate
  const experience = experienceStartedAt && experienceSince(experienceStartedAt, deviceTime())
  const rating =
    ratingAverage !== null &&
    ratingCount !== null &&
    `★ ${formatNumber(ratingAverage, language, { decimals: 1 })} (${formatNumber(ratingCount, language)})`
  const time = experience && translate.get(experience.unit, { n: experience.n })
  const told = time && !isShort ? translate.get('sports.explore.experience', { time }) : time
  return [rating, told].filter(Boolean).join(' · ')
}

function Tag({ icon: Icon, label }: { icon: typeof SvgIcon; label: string }) {
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        gap: '4px',
        padding: '2px 8px',
        borderRadius: '8px',
        backgroundColor: roles.secondaryContainer,
        color: roles.onSecondaryContainer,
      })}
    >
      <Icon sx={{ fontSize: 14 }} />
      <Typography variant="labelSmall">{label}</Typography>
    </Box>
  )
}

/** A badge on a photo. An icon without `text` is explained to screen readers by its `label`. */
function Badge({ icon: Icon, label, text }: { icon: typeof SvgIcon; label?: string; text?: string }) {
  return (
    <Box
      role={label ? 'img' : undefined}
      aria-label={label}
      sx={{
        display: 'flex',
        alignItems: 'center',
        gap: '2px',
        padding: '3px 5px',
        borderRadius: '12px',
        backgroundColor: '#0009',
        color: '#fff',
      }}
    >
      <Icon sx={{ fontSize: 14 }} />
      {text && <Typography variant="labelSmall">{text}</Typography>}
    </Box>
  )
}
