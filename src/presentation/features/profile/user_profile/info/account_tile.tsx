import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, type SvgIcon, type Theme, Typography } from '@mui/material'
import { atMostLines } from '@/core/theme/at_most_lines'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { DirectedText } from '@/presentation/shared/layout/directed_text'

interface AccountTileProps {
  icon: typeof SvgIcon
  label: string
  value?: string | null
  /** For numbers and names that run from left to right in every language. */
  isLeftToRight?: boolean
  /** If absent, the tile is plain text instead of a button. */
  onTap?: () => void
}

/** One row of a profile: a label and its value. */
export function AccountTile({
  icon,
  label,
  value,
  isLeftToRight = false,
  onTap,
  ...marks
}: AccountTileProps) {
  const content = (
    <>
      <IconBadge icon={icon} size={40} iconSize={20} />
      <Box component={onTap ? 'div' : 'dl'} sx={{ flex: 1, minWidth: 0, margin: 0 }}>
        <Typography
          component={onTap ? 'div' : 'dt'}
          variant="bodySmall"
          sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
        >
          {label}
        </Typography>
        {value && (
          <Typography
            component={onTap ? 'div' : 'dd'}
            variant="bodyLarge"
            dir={isLeftToRight ? 'ltr' : 'auto'}
            sx={valueStyle}
          >
            {isLeftToRight ? value : <DirectedText>{value}</DirectedText>}
          </Typography>
        )}
      </Box>
    </>
  )
  if (!onTap) return <Box sx={tileStyle}>{content}</Box>
  return (
    <ButtonBase {...marks} onClick={onTap} sx={tileStyle}>
      {content}
      <ChevronRightRounded sx={({ roles }) => ({ color: roles.outline, ...mirroredIcon })} />
    </ButtonBase>
  )
}

const tileStyle = ({ roles }: Theme) => ({
  display: 'flex',
  alignItems: 'center',
  gap: '12px',
  width: '100%',
  minHeight: 64,
  padding: '10px 16px',
  textAlign: 'start',
  '* + &': { borderTop: `1px solid ${withAlpha(roles.outlineVariant, 0.4)}` },
})

const valueStyle = {
  margin: 0,
  ...atMostLines(2),
  fontWeight: 700,
  overflowWrap: 'anywhere',
  textAlign: 'left',
} as const
