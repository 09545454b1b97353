import AddRounded from '@mui/icons-material/AddRounded'
import CheckRounded from '@mui/icons-material/CheckRounded'
import { Box, ButtonBase, IconButton } from '@mui/material'
import { styled } from '@mui/material/styles'
import { type MouseEvent, useEffect, useRef } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import type { MovementCategory } from '@/domain/workout/movements/workout_movement'
import { DirectedText } from '@/presentation/shared/layout/directed_text'
import {
  choiceRowHeight,
  HorizontalScrollIndicator,
} from '@/presentation/shared/layout/horizontal_scroll_indicator'
import { useHold } from '@/presentation/shared/layout/use_hold'

type AnyCategory = Omit<MovementCategory, 'orderId'>

interface MovementCategoriesProps<Category> {
  categories: readonly Category[]
  selectedId: string | null
  enabled?: boolean
  onSelected: (id: string) => void
  /** Called for a long press, and for what replaces it on other devices: see `useHold`. */
  onHold?: (category: Category, chip: Element) => void
  /** If it is given, there is a button to add a category. */
  onAdd?: () => void
}

/** A row of categories to choose from. */
export function MovementCategories<Category extends AnyCategory>({
  categories,
  selectedId,
  enabled = true,
  onSelected,
  onHold,
  onAdd,
}: MovementCategoriesProps<Category>) {
  const translate = useTranslate()
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', height: choiceRowHeight }}>
      <Box sx={{ flex: 1, minWidth: 0, height: '100%' }}>
        <HorizontalScrollIndicator>
          <Box sx={{ display: 'flex', alignItems: 'center', gap: '6px', height: '100%' }}>
            {categories.map((category) => (
              <Chip
                key={category.id}
                category={category}
                isSelected={category.id === selectedId}
                enabled={enabled}
                onSelected={onSelected}
                onHold={onHold}
              />
            ))}
          </Box>
        </HorizontalScrollIndicator>
      </Box>
      {onAdd && (
        <IconButton
          aria-label={translate.get('workout.movement.add_category')}
          disabled={!enabled}
          onClick={onAdd}
          sx={({ roles }) => ({
            backgroundColor: roles.secondaryContainer,
            color: roles.onSecondaryContainer,
          })}
        >
          <AddRounded />
        </IconButton>
      )}
    </Box>
  )
}

interface ChipProps<Category>
  extends Required<Pick<MovementCategoriesProps<Category>, 'enabled' | 'onSelected'>> {
  category: Category
  isSelected: boolean
  onHold: MovementCategoriesProps<Category>['onHold']
}

function Chip<Category extends AnyCategory>({
  category,
  isSelected,
  enabled,
  onSelected,
  onHold,
}: ChipProps<Category>) {
  const { language } = useTranslate()
  const chip = useRef<HTMLButtonElement>(null)
  const hold = useHold((event: MouseEvent) => {
    event.preventDefault()
    if (chip.current) onHold?.(category, chip.current)
  })
  useEffect(() => {
    if (isSelected) chip.current?.scrollIntoView({ block: 'nearest', inline: 'nearest', behavior: 'smooth' })
  }, [isSelected])
  return (
    <ChipSurface
      ref={chip}
      aria-pressed={isSelected}
      disabled={!enabled}
      onClick={() => onSelected(category.id)}
      {...(onHold && hold)}
    >
      <span className="count">{formatNumber(category.movementCount, language)}</span>
      <span dir="auto">
        <DirectedText>{category.name}</DirectedText>
      </span>
      {isSelected && <CheckRounded color="primary" sx={{ fontSize: 14 }} />}
    </ChipSurface>
  )
}

const ChipSurface = styled(ButtonBase)(({ theme: { roles, typography } }) => ({
  ...typography.labelLarge,
  gap: 6,
  minHeight: 40,
  padding: '4px 12px 4px 6px',
  borderRadius: 20,
  fontWeight: 400,
  whiteSpace: 'nowrap',
  color: roles.onSurface,
  backgroundColor: roles.surfaceContainerHighest,
  '& .count': {
    display: 'grid',
    placeItems: 'center',
    minWidth: 28,
    minHeight: 28,
    paddingInline: 6,
    borderRadius: 14,
    fontWeight: 600,
    backgroundColor: roles.outlineVariant,
  },
  '&[aria-pressed="true"]': { fontWeight: 600, backgroundColor: roles.primaryContainer },
  '&[aria-pressed="true"] .count': { color: roles.onPrimary, backgroundColor: roles.primary },
  '&:disabled': { opacity: 0.6 },
}))
