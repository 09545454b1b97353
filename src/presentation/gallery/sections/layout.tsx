/*
 * Shows the layout pieces: a whole page with its bars, a step, a scrolling row, page controls,
 * picture frames and a stack of tabbed pages. Most examples are drawn in place, but Page pushes a
 * full screen through the navigator because a scaffold needs the room of one. Positions such as
 * the chosen chip, page number and tab are kept in local state, so they start afresh when an
 * example is mounted again.
 */
import AddRounded from '@mui/icons-material/AddRounded'
import LockOutlined from '@mui/icons-material/LockOutlined'
import SearchRounded from '@mui/icons-material/SearchRounded'
import {
  AppBar,
  Avatar,
  Box,
  Button,
  Chip,
  Fab,
  IconButton,
  Stack,
  Tab,
  Tabs,
  TextField,
} from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import {
  choiceRowHeight,
  HorizontalScrollIndicator,
} from '@/presentation/shared/layout/horizontal_scroll_indicator'
import { LazyIndexedStack } from '@/presentation/shared/layout/lazy_indexed_stack'
import { PageControls } from '@/presentation/shared/layout/page_controls'
import { PullToRefresh } from '@/presentation/shared/layout/pull_to_refresh'
import { StepContent } from '@/presentation/shared/layout/step_content'
import { FrameWidget } from '@/presentation/shared/pictures/frame_widget'
import type { GallerySection } from '../section'

/**
 * Twelve chips give the row something to scroll. Indexes run from 0 to 11 while labels run from 1
 * to 12, and chosen holds the index. The fixed height of the Box comes from the same module as the
 * scroll indicator, and the chips are centred within it.
 */
function ScrollingRow() {
  const translate = useTranslate()
  const [chosen, setChosen] = useState(0)
  return (
    <Box sx={{ height: choiceRowHeight }}>
      <HorizontalScrollIndicator>
        <Stack direction="row" spacing={1} sx={{ height: '100%', alignItems: 'center' }}>
          {Array.from({ length: 12 }, (_, index) => (
            <Chip
              // biome-ignore lint/suspicious/noArrayIndexKey: the row never changes
              key={index}
              label={`${translate.get('label.next')} ${index + 1}`}
              aria-pressed={index === chosen}
              onClick={() => setChosen(index)}
            />
          ))}
        </Stack>
      </HorizontalScrollIndicator>
    </Box>
  )
}

/**
 * Pages run from 1 to 5: on page 4 hasNext is true, on page 5 it is false. The handlers only add
 * or subtract one, so the limits rest on PageControls respecting page and hasNext.
 */
function Paging() {
  const [page, setPage] = useState(1)
  return (
    <PageControls
      page={page}
      hasNext={page < 5}
      busy={false}
      onPrevious={() => setPage(page - 1)}
      onNext={() => setPage(page + 1)}
    />
  )
}

/**
 * Sizes below 50 hold an Avatar of the same size. At 56 the condition yields false, which React
 * renders as nothing, so the frame is shown empty.
 */
function Pictures() {
  return (
    <Stack direction="row" spacing={2}>
      {[56, 48, 44, 36].map((size) => (
        <FrameWidget key={size} size={size}>
          {size < 50 && <Avatar sx={{ width: size, height: size }}>S</Avatar>}
        </FrameWidget>
      ))}
    </Stack>
  )
}

/**
 * The tabs and the stack share one index. Pages are passed as functions, so the stack decides when
 * to create them. Their text fields keep their own text, which would be lost if a page were
 * unmounted; typing in one, switching tabs and coming back shows whether it was kept.
 */
function Stacked() {
  const [index, setIndex] = useState(0)
  return (
    <>
      <AppBar>
        <Tabs value={index} onChange={(_, next) => setIndex(next)}>
          <Tab label="One" />
          <Tab label="Two" />
        </Tabs>
      </AppBar>
      <Box sx={{ height: 72, mt: 2 }}>
        <LazyIndexedStack
          index={index}
          pages={[() => <TextField label="One" fullWidth />, () => <TextField label="Two" fullWidth />]}
        />
      </Box>
    </>
  )
}

function Page() {
  const navigator = useNavigator()
  const translate = useTranslate()
  // The button inside the page calls open again, so pages can be piled up to any depth. The
  // function may refer to itself because the name is read only when the button is pressed. Its
  // tabs have a fixed value and stay on the first, and a refresh finishes after 1.5 seconds.
  const open = () =>
    navigator.push(() => (
      <AppScaffold
        title={translate.get('label.loading_profile')}
        actions={
          <IconButton aria-label="Search">
            <SearchRounded />
          </IconButton>
        }
        barBottom={
          <Tabs value={0} variant="fullWidth">
            <Tab label={translate.get('label.previous')} />
            <Tab label={translate.get('label.next')} />
          </Tabs>
        }
        floating={
          <Fab aria-label="Add">
            <AddRounded />
          </Fab>
        }
      >
        <PullToRefresh onRefresh={() => new Promise((resolve) => setTimeout(resolve, 1500))}>
          <Box sx={{ p: 2 }}>
            <Button variant="contained" onClick={open}>
              {translate.get('label.next')}
            </Button>
          </Box>
        </PullToRefresh>
      </AppScaffold>
    ))
  return <Button onClick={open}>Open</Button>
}

/**
 * The text field is passed as a child, so StepContent supplies the surroundings and knows nothing
 * of the input.
 */
function Step() {
  const translate = useTranslate()
  return (
    <StepContent
      icon={LockOutlined}
      title={translate.get('label.identity_recovery_title')}
      description={translate.get('label.identity_recovery_description')}
    >
      <TextField label={translate.get('label.identity_backup_password')} />
    </StepContent>
  )
}

export const section: GallerySection = {
  title: 'Layout',
  examples: {
    page: Page,
    'step of a longer way': Step,
    'row that scrolls': ScrollingRow,
    'page controls': Paging,
    'profile pictures': Pictures,
    'pages that stay alive': Stacked,
  },
}
