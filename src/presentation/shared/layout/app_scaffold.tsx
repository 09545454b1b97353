import ArrowBackRounded from '@mui/icons-material/ArrowBackRounded'
import { AppBar, Box, IconButton, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import { namePage } from '@/platform/navigation/focus_of_page'
import { useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { lowScreen } from './low_screen'

interface AppScaffoldProps {
  title: ReactNode
  /**
   * Replaces the back button, which the home page does not have. Null shows none, for example where "back" is refused.
   */
  leading?: ReactNode
  actions?: ReactNode
  /** Shown on the bar, below the title, such as tabs. */
  barBottom?: ReactNode
  /** Stays at the bottom of the page, such as navigation or the buttons of a form. */
  bottom?: ReactNode
  /** Floats above the content, in a bottom corner. */
  floating?: ReactNode
  /** The content scrolls by itself, such as a virtualized list, or tabs with a scroll position each. */
  fixed?: boolean
  children: ReactNode
}

/** The frame of a page: a bar with a title, the content, and what stays below it. */
export function AppScaffold({
  title,
  leading,
  actions,
  barBottom,
  bottom,
  floating,
  fixed = false,
  children,
  ...marks
}: AppScaffoldProps) {
  const isHome = useRoute() === null
  return (
    <Box {...marks} sx={{ display: 'flex', flexDirection: 'column', height: '100%' }}>
      <AppBar component="header" sx={{ zIndex: 1, paddingTop: 'env(safe-area-inset-top)' }}>
        <Box sx={barStyle}>
          <Box sx={{ display: 'flex', minWidth: 48 }}>
            {leading === undefined && !isHome ? <BackButton /> : leading}
          </Box>
          <Typography ref={namePage} component="h1" variant="titleMedium" sx={titleStyle}>
            {title}
          </Typography>
          <Box sx={{ display: 'flex', justifyContent: 'end', alignItems: 'center', minWidth: 48 }}>
            {actions}
          </Box>
        </Box>
        {barBottom}
      </AppBar>
      <Box sx={bodyStyle}>
        <Box component="main" sx={{ position: 'relative', flex: 1, minWidth: 0, minHeight: 0 }}>
          <Box sx={{ height: '100%', overflow: fixed ? 'hidden' : 'auto' }}>{children}</Box>
          {floating && <Box sx={{ position: 'absolute', insetInlineEnd: 16, bottom: 16 }}>{floating}</Box>}
        </Box>
        {bottom && <Box sx={footStyle}>{bottom}</Box>}
      </Box>
    </Box>
  )
}

const bodyStyle = {
  display: 'flex',
  flexDirection: 'column',
  flex: 1,
  minHeight: 0,
  [lowScreen]: { flexDirection: 'row' },
} as const

const footStyle = {
  flexShrink: 0,
  // With a large font, the foot would otherwise leave no room for the content.
  maxHeight: '60%',
  overflow: 'auto',
  '&:empty': { display: 'none' },
  [lowScreen]: { alignSelf: 'end', width: 280, maxHeight: '100%' },
} as const

const barStyle = {
  display: 'grid',
  // The title is centred as long as there is room for that.
  gridTemplateColumns: 'minmax(min-content, 1fr) auto minmax(min-content, 1fr)',
  alignItems: 'center',
  minHeight: 56,
  paddingInline: '4px',
} as const

/** At most two lines, for a long title or a large font. */
const titleStyle = {
  ...atMostLines(2),
  textAlign: 'center',
  textWrap: 'balance',
} as const

export function BackButton({ label = 'label.back' }: { label?: TextKey }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  return (
    <IconButton aria-label={translate.get(label)} onClick={() => navigator.back()}>
      <ArrowBackRounded sx={mirroredIcon} />
    </IconButton>
  )
}
