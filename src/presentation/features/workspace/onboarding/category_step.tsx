/*
 * Renders a tree of sports one level at a time, or an error with a retry, or placeholders while
 * there is nothing to show. The opened path and the selection are not kept here: they come in as
 * props, and taps go out through `onPathChanged` and `onToggle`. `CategoryStep` makes sure that
 * the categories are not null before it hands them to `Levels`. `Levels` works out the visible
 * level with the helpers of `category_levels`, and `Breadcrumb` leads back up the same path.
 */
import AccountTreeOutlined from '@mui/icons-material/AccountTreeOutlined'
import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import HomeRounded from '@mui/icons-material/HomeRounded'
import { Alert, Box, Chip, Stack, Typography } from '@mui/material'
import { Fragment } from 'react'
import type { Failure } from '@/core/errors/failure'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { disciplineName, groupName, type WorkspaceCategory } from '@/domain/workspace/workspace_category'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { RetryButton } from '@/presentation/shared/feedback/retry_button'
import { guideStep } from '@/presentation/shared/guide/guide_marks'
import { type CategoryPath, effectivePath, groupColor, levelAt, withGroupHeadings } from './category_levels'
import { CategoryTile } from './category_tile'
import { WizardSection } from './wizard_section'

interface CategoryStepProps {
  /**
   * Null means that there is no list yet. An empty list counts as loaded and leads to the text for
   * an empty level. A list takes precedence over `failure`, so it stays visible even if both are
   * set.
   */
  categories: readonly WorkspaceCategory[] | null
  /**
   * Matters only while `categories` is null. If both are null, the placeholders are shown.
   */
  failure: Failure | null
  onRetry: () => void
  /** In the order of the tree. */
  selected: readonly WorkspaceCategory[]
  /**
   * Serves both directions: a tile calls it to select or deselect, a chip to deselect. Only the
   * category is passed, so the receiver must tell from its own selection whether to add or remove
   * it.
   */
  onToggle: (category: WorkspaceCategory) => void
  /**
   * May be empty although a single top category is shown as open; `Levels` fills that in.
   */
  path: CategoryPath
  /**
   * Receives the complete new path, not a step relative to the old one.
   */
  onPathChanged: (path: CategoryPath) => void
}

/** The step in which the user chooses sports, level by level. */
export function CategoryStep(props: CategoryStepProps) {
  const translate = useTranslate()
  return (
    <WizardSection
      {...guideStep('workspace.categories')}
      title={translate.get('label.choose_workspace_categories')}
      icon={AccountTreeOutlined}
    >
      {props.categories ? (
        <Levels {...props} categories={props.categories} />
      ) : props.failure ? (
        <Alert
          severity="error"
          action={<RetryButton color="inherit" sx={{ whiteSpace: 'nowrap' }} onRetry={props.onRetry} />}
        >
          {translate.explain(props.failure)}
        </Alert>
      ) : (
        <AppShimmer>
          <Stack spacing="8px">
            {[1, 2, 3, 4, 5].map((row) => (
              <AppShimmerPlaceholder key={row} height={64} radius={12} />
            ))}
          </Stack>
        </AppShimmer>
      )}
    </WizardSection>
  )
}

/**
 * The chips at the end list the whole selection, not just this level, so a sport chosen elsewhere
 * in the tree can be removed without going back to it.
 */
function Levels({
  categories,
  selected,
  onToggle,
  path: openPath,
  onPathChanged,
}: CategoryStepProps & { categories: readonly WorkspaceCategory[] }) {
  const translate = useTranslate()
  const { language } = translate
  // Everything below must use this path and not `openPath`. With the single root 'sports' and an
  // empty `openPath` it is [sports], so opening 'swim' reports [sports, swim]. Built on
  // `openPath`, the new path would lack its root.
  const path = effectivePath(openPath, categories)
  const level = levelAt(path, categories)
  // A heading belongs to the fragment of the first sport in its group, so later sports of that
  // group get none, even if others stand between them. The Stack sets the margins of its children
  // itself, hence the `!important` for the wider gap above a heading. A heading at the very top is
  // exempt from that gap.
  return (
    <>
      {path.length > 1 && <Breadcrumb path={path} onPathChanged={onPathChanged} />}
      {level.length === 0 && (
        <Typography variant="bodyMedium">{translate.get('label.workspace_categories_empty')}</Typography>
      )}
      <Stack spacing="8px">
        {withGroupHeadings(level).map(({ category, isFirst }) => (
          <Fragment key={category.id}>
            {isFirst && (
              <Box
                sx={{
                  paddingInlineStart: '8px',
                  borderInlineStart: `4px solid ${groupColor(category.groupId)}`,
                  '&:not(:first-of-type)': { marginTop: '16px !important' },
                }}
              >
                <Typography variant="titleSmall" component="h3">
                  {groupName(category, language).name}
                </Typography>
                <Typography variant="bodySmall" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
                  {translate.get('workspace.group_single_payment')}
                </Typography>
              </Box>
            )}
            <CategoryTile
              category={category}
              isSelected={selected.some(({ id }) => id === category.id)}
              onToggle={() => onToggle(category)}
              onOpen={category.children.length > 0 ? () => onPathChanged([...path, category]) : undefined}
            />
          </Fragment>
        ))}
      </Stack>
      {selected.length > 0 && (
        <>
          <Typography variant="titleSmall" component="h3">
            {translate.get('label.selected_categories')}
          </Typography>
          <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
            {selected.map((category) => (
              <Chip
                key={category.id}
                label={disciplineName(category, language).name}
                onDelete={() => onToggle(category)}
              />
            ))}
          </Box>
        </>
      )}
    </>
  )
}

interface BreadcrumbProps {
  path: CategoryPath
  onPathChanged: (path: CategoryPath) => void
}

/**
 * Each chip reports the path up to and including itself: in [sports, swim, dive], 'swim' has index
 * 1 and reports slice(0, 2), which is [sports, swim]. The home chip reports an empty path, which
 * `effectivePath` turns into the single root again if there is only one.
 */
function Breadcrumb({ path, onPathChanged }: BreadcrumbProps) {
  const translate = useTranslate()
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: '4px', overflow: 'auto' }}>
      <Chip icon={<HomeRounded />} label={translate.get('label.all')} onClick={() => onPathChanged([])} />
      {path.map((category, index) => (
        <Fragment key={category.id}>
          <ChevronRightRounded sx={{ ...mirroredIcon, flexShrink: 0, fontSize: 20 }} />
          <Chip
            label={disciplineName(category, translate.language).name}
            onClick={() => onPathChanged(path.slice(0, index + 1))}
          />
        </Fragment>
      ))}
    </Box>
  )
}
