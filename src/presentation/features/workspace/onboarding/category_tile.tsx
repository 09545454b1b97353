/*
 * Draws a category as a row with a large button and, if there is a level below, a chevron.
 * `isSelectable` decides what the large button does: it toggles a sport, but opens the next level
 * for a mere heading. `describe` supplies the text under the name. The tile keeps no state, so the
 * parent must pass a new `isSelected` after a toggle.
 */
import CheckBoxOutlineBlankRounded from '@mui/icons-material/CheckBoxOutlineBlankRounded'
import CheckBoxRounded from '@mui/icons-material/CheckBoxRounded'
import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import FolderRounded from '@mui/icons-material/FolderRounded'
import { Box, ButtonBase, IconButton, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { disciplineName, type WorkspaceCategory } from '@/domain/workspace/workspace_category'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { groupColor } from './category_levels'

interface CategoryTileProps {
  category: WorkspaceCategory
  isSelected: boolean
  onToggle: () => void
  /** Opens the next level; undefined if there is nothing below the category. */
  onOpen: (() => void) | undefined
}

/** A sport to choose, or a heading to open. */
export function CategoryTile({ category, isSelected, onToggle, onOpen }: CategoryTileProps) {
  const translate = useTranslate()
  const { name, english } = disciplineName(category, translate.language)
  const { isSelectable } = category
  // A mere heading gets the folder whatever `isSelected` says; only the two boxes depend on it.
  const Icon = isSelectable ? (isSelected ? CheckBoxRounded : CheckBoxOutlineBlankRounded) : FolderRounded
  // A sport that can be chosen and also has a level below needs both targets: its large button
  // toggles, so the chevron is the only way in. The large button is disabled only if it could do
  // neither. Headings get no checkbox role or state, because they act as plain buttons. Without a
  // group colour, the border falls back to the primary colour.
  return (
    <Box
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        border: `1px solid ${withAlpha(groupColor(category.groupId) ?? roles.primary, 0.45)}`,
        borderRadius: '12px',
        backgroundColor: isSelected ? withAlpha(roles.primaryContainer, 0.35) : roles.surfaceContainer,
      })}
    >
      <ButtonBase
        disabled={!isSelectable && !onOpen}
        role={isSelectable ? 'checkbox' : undefined}
        aria-checked={isSelectable ? isSelected : undefined}
        onClick={isSelectable ? onToggle : onOpen}
        sx={{ flex: 1, minWidth: 0, minHeight: 56, gap: '12px', padding: '8px 16px', borderRadius: '12px' }}
      >
        <Icon sx={({ roles }) => ({ color: isSelected ? roles.primary : roles.onSurfaceVariant })} />
        <Box sx={{ flex: 1, minWidth: 0, textAlign: 'start' }}>
          <Typography component="span" variant="bodyMedium" sx={{ display: 'block', fontWeight: 700 }}>
            {name}
          </Typography>
          {describe(category, name, translate.language).map((line) => (
            <WrittenText
              key={line}
              component="span"
              variant="bodySmall"
              sx={({ roles }) => ({ display: 'block', color: roles.onSurfaceVariant })}
            >
              {line}
            </WrittenText>
          ))}
        </Box>
        {category.groupId && english && (
          <Typography
            component="span"
            variant="bodySmall"
            dir="ltr"
            sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
          >
            {english}
          </Typography>
        )}
      </ButtonBase>
      {onOpen && (
        <IconButton aria-label={`${translate.get('label.enter_category')}: ${name}`} onClick={onOpen}>
          <ChevronRightRounded sx={mirroredIcon} />
        </IconButton>
      )}
    </Box>
  )
}

/** Returns the description of a category; nothing if it only repeats the name. */
function describe(category: WorkspaceCategory, name: string, language: string): string[] {
  // `??` falls back only if the translation is missing. One that is an empty string is kept, and
  // the tile then shows no description.
  const description = (category.descriptionTranslations[language] ?? category.description).trim()
  const { fa, en } = category.nameTranslations
  // Case and outer spaces do not count: for the name 'Swim', the description ' swim ' is dropped.
  // The names in `fa` and `en` are compared too, because the description may repeat the name in
  // another language than the one shown.
  const isName = [name, fa, en].some((known) => known?.trim().toLowerCase() === description.toLowerCase())
  // Has at most one entry, so the caller can map over it without a null check and use the text as
  // the key.
  return description && !isName ? [description] : []
}
