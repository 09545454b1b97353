import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, Typography } from '@mui/material'
import { styled } from '@mui/material/styles'
import { Fragment, memo, useEffect, useRef } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { equalValues } from '@/platform/state_holders/equal_values'
import { DirectedText } from '@/presentation/shared/layout/directed_text'
import { WrittenText } from '@/presentation/shared/layout/written_text'

interface BreadcrumbsProps {
  /** From the outermost part to the one that is open. */
  names: readonly string[]
  /** Called with the index of the name. */
  onSelected: (level: number) => void
}

export function Breadcrumbs({ names, onSelected }: BreadcrumbsProps) {
  return (
    <Box component="nav" sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center' }}>
      {names.map((name, level) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a level keeps its place
        <Fragment key={level}>
          {level > 0 && <ChevronRightRounded sx={{ fontSize: 16, ...mirroredIcon }} />}
          <ButtonBase disabled={level === names.length - 1} onClick={() => onSelected(level)} sx={crumbStyle}>
            <WrittenText
              variant="labelLarge"
              component="span"
              noWrap
              sx={({ roles }) => ({ color: level === names.length - 1 ? roles.onSurface : roles.primary })}
            >
              {name}
            </WrittenText>
          </ButtonBase>
        </Fragment>
      ))}
    </Box>
  )
}

/**
 * Keeps the whole path visible. If it is too long, the first name is shortened, because that is always the same. After
 * that, the path wraps to another line.
 */
const crumbStyle = {
  flex: 'none',
  minHeight: 40,
  maxWidth: 200,
  '&:first-of-type': { flex: '1 1 5rem', minWidth: 0, maxWidth: 'max-content' },
  padding: '4px 6px',
  borderRadius: '8px',
} as const

interface SiblingsProps {
  title: TextKey
  /** The name of a part that has none, together with its number. */
  unnamed: TextKey
  parts: readonly { id: string; name: string | null }[]
  selectedId: string | undefined
  /** The ids of the parts that contain `parts`, the outermost first. */
  within?: readonly string[]
  onEnter: (...open: readonly string[]) => void
}

/** The parts of one level side by side, to go from one to another. Memoized, because there can be hundreds. */
export const Siblings = memo(function Siblings({
  title,
  unnamed,
  parts,
  selectedId,
  within = [],
  onEnter,
}: SiblingsProps) {
  const translate = useTranslate()
  if (parts.length < 2) return null
  return (
    <Box sx={{ display: 'flex', gap: '6px', overflow: 'auto', scrollbarWidth: 'none' }}>
      <Typography variant="labelMedium" component="span" sx={{ flex: 'none', alignSelf: 'center' }}>
        {translate.get(title)}
      </Typography>
      {parts.map(({ id, name }, place) => (
        <Sibling key={id} isSelected={id === selectedId} onTap={() => onEnter(...within, id)}>
          {name?.trim() || `${translate.get(unnamed)} ${formatNumber(place + 1, translate.language)}`}
        </Sibling>
      ))}
    </Box>
  )
}, equalValues)

interface SiblingProps {
  isSelected: boolean
  onTap: () => void
  children: string
}

function Sibling({ isSelected, onTap, children }: SiblingProps) {
  const chip = useRef<HTMLButtonElement>(null)
  useEffect(() => {
    if (isSelected) chip.current?.scrollIntoView({ block: 'nearest', inline: 'center' })
  }, [isSelected])
  return (
    <Chip ref={chip} aria-pressed={isSelected} onClick={onTap}>
      <span dir="auto">
        <DirectedText>{children}</DirectedText>
      </span>
    </Chip>
  )
}

const Chip = styled(ButtonBase)(({ theme: { roles, typography } }) => ({
  ...typography.labelLarge,
  flex: 'none',
  minHeight: 40,
  maxWidth: 200,
  padding: '4px 14px',
  borderRadius: 20,
  fontWeight: 400,
  color: roles.onSurface,
  backgroundColor: roles.surfaceContainerHighest,
  '& > span': { overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' },
  '&[aria-pressed="true"]': {
    fontWeight: 600,
    color: roles.onPrimaryContainer,
    backgroundColor: roles.primaryContainer,
  },
}))
