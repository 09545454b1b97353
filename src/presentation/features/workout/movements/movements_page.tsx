import AddRounded from '@mui/icons-material/AddRounded'
import CategoryOutlined from '@mui/icons-material/CategoryOutlined'
import DeleteOutlineRounded from '@mui/icons-material/DeleteOutlineRounded'
import EditOutlined from '@mui/icons-material/EditOutlined'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import SearchOffRounded from '@mui/icons-material/SearchOffRounded'
import { Box, Button, LinearProgress, Stack, Typography } from '@mui/material'
import { useCallback, useEffect, useRef, useState } from 'react'
import type { VirtualizerHandle } from 'virtua'
import { useTranslate } from '@/core/texts/translate'
import { searchByName } from '@/domain/workout/movements/movement_name'
import type { MovementCategory } from '@/domain/workout/movements/workout_movement'
import { afterNextFrame } from '@/platform/navigation/after_next_frame'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { showPopupMenu } from '@/presentation/shared/dialogs/popup_menu'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { PageControls } from '@/presentation/shared/layout/page_controls'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { Virtualizer } from '@/presentation/shared/lists/virtualizer'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import { askForCategory, askForMovement, askToRenameCategory } from './ask_for_names'
import { LibraryFailure } from './library_failure'
import { deleteCategory } from './movement_actions'
import { MovementCard } from './movement_card'
import { MovementCategories } from './movement_categories'
import type { MovementLibraryCubit } from './movement_library_cubit'
import { MovementSearch } from './movement_search'

interface MovementsPageProps {
  accountId: string
  /** The sport of the workspace, not a category of movements. */
  categoryId: string
  createLibrary: () => MovementLibraryCubit
}

/** A coach's movements, with their pictures and videos. */
export function MovementsPage({ accountId, categoryId, createLibrary }: MovementsPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const library = useOwned(createLibrary)
  const state = useCubitState(library)
  const { categories, selectedId, movements, page, hasMore, isLoading, isSaving, failure } = state
  useNotices(library)
  useEffect(() => void library.load(), [library])

  // The text stays when the coach turns the page, because the search looks only at the page that is shown.
  const [search, setSearch] = useState({ about: selectedId, text: '' })
  const text = search.about === selectedId ? search.text : ''
  const [opened, setOpened] = useState<ReadonlySet<string>>(new Set())
  const toggle = useCallback((movementId: string) => {
    setOpened((before) => {
      const next = new Set(before)
      if (!next.delete(movementId)) next.add(movementId)
      return next
    })
  }, [])
  const found = searchByName(movements ?? [], text)

  const scroller = useRef<HTMLDivElement>(null)
  const list = useRef<VirtualizerHandle>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page begins at its top
  useEffect(() => void scroller.current?.scrollTo({ top: 0 }), [selectedId, page])

  const create = async () => {
    const created = await askForMovement(navigator, library)
    if (!created) return
    setSearch({ about: selectedId, text: '' })
    const at = library.state.movements?.findIndex(({ movementId }) => movementId === created.movementId) ?? -1
    // The first row is the header.
    if (at >= 0) afterNextFrame(() => list.current?.scrollToIndex(at + 1, { align: 'nearest' }))
  }
  const manage = async (category: MovementCategory, chip: Element) => {
    const act = await showPopupMenu(navigator, {
      anchor: chip,
      label: category.name,
      items: [
        {
          value: () => askToRenameCategory(navigator, library, category),
          icon: EditOutlined,
          label: translate.get('workout.movement.rename_category'),
        },
        {
          value: () => deleteCategory({ navigator, translate, library }, category),
          icon: DeleteOutlineRounded,
          label: translate.get('workout.movement.delete_category'),
          isDestructive: true,
        },
      ],
    })
    await act?.()
  }

  const header = (
    <Stack spacing="8px" sx={{ paddingBottom: '12px' }}>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px' }}>
        <Typography variant="titleLarge" component="h2" sx={{ flex: 1 }}>
          {translate.get('workout.movements.title')}
        </Typography>
        {selectedId && (
          <Button variant="filled" startIcon={<AddRounded />} disabled={isSaving} onClick={create}>
            {translate.get('workout.movement.create')}
          </Button>
        )}
      </Box>
      {categories !== null && categories.length > 0 && (
        <MovementCategories
          categories={categories}
          selectedId={selectedId}
          enabled={!isSaving}
          onSelected={library.select}
          onHold={manage}
          onAdd={() => askForCategory(navigator, library)}
        />
      )}
      {selectedId && (
        <MovementSearch
          library={library}
          text={text}
          onChanged={(next) => setSearch({ about: selectedId, text: next })}
        />
      )}
      <PageControls
        page={page}
        hasNext={hasMore}
        busy={isLoading || isSaving}
        onPrevious={() => library.turnTo(page - 1)}
        onNext={() => library.turnTo(page + 1)}
        hintKey="workout.movement.page_search_hint"
      />
      {failure && movements !== null && movements.length > 0 && (
        <LibraryFailure isCompact failure={failure} onRetry={library.retry} />
      )}
    </Stack>
  )

  const nothing = () => {
    if (movements === null && !failure) return <Skeleton />
    if (failure) return <LibraryFailure isCompact={false} failure={failure} onRetry={library.retry} />
    if (movements?.length) {
      return <AppFeedback icon={SearchOffRounded} title={translate.get('workout.movement.no_results')} />
    }
    if (selectedId) {
      return (
        <AppFeedback
          icon={FitnessCenterRounded}
          title={translate.get('workout.movement.create_first')}
          action={create}
          actionLabel={translate.get('workout.movement.create')}
          actionIcon={AddRounded}
        />
      )
    }
    if (categories?.length) {
      return <AppFeedback icon={CategoryOutlined} title={translate.get('workout.movement.select_category')} />
    }
    return (
      <AppFeedback
        icon={CategoryOutlined}
        title={translate.get('workout.movement.no_category')}
        action={() => askForCategory(navigator, library)}
        actionLabel={translate.get('workout.movement.add_category')}
        actionIcon={AddRounded}
      />
    )
  }
  return (
    <AppScaffold
      fixed
      title={translate.get('workout.management.movements')}
      barBottom={(isSaving || (isLoading && movements !== null)) && <LinearProgress color="inherit" />}
    >
      <PullToRefresh onRefresh={library.load}>
        <Box ref={scroller} sx={{ height: '100%', overflow: 'auto', overflowAnchor: 'none' }}>
          <Box sx={{ maxWidth: 760, marginInline: 'auto', padding: '12px 16px' }}>
            <Virtualizer ref={list} scrollRef={scroller} startMargin={12} keepMounted={[0]}>
              {header}
              {found.map((movement) => (
                <Box key={movement.movementId} sx={{ paddingBottom: '8px' }}>
                  <MovementCard
                    accountId={accountId}
                    categoryId={categoryId}
                    library={library}
                    movement={movement}
                    isOpen={opened.has(movement.movementId)}
                    onToggle={toggle}
                  />
                </Box>
              ))}
            </Virtualizer>
            {found.length === 0 && nothing()}
          </Box>
        </Box>
      </PullToRefresh>
    </AppScaffold>
  )
}

function Skeleton() {
  return (
    <AppShimmer>
      <Stack spacing="8px">
        {[0, 1, 2, 3, 4].map((card) => (
          <AppShimmerPlaceholder key={card} height={56} radius={12} />
        ))}
      </Stack>
    </AppShimmer>
  )
}
