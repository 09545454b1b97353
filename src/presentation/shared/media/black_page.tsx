import { Box } from '@mui/material'
import type { ReactNode } from 'react'
import { black, white } from '@/core/theme/colors'
import { AppScaffold } from '@/presentation/shared/widgets/app_scaffold'

/** The frame of a page for pictures and videos, which is dark by day too. */
export function BlackPage({
  title,
  actions,
  hasFloatingBar = false,
  children,
}: {
  title: ReactNode
  actions?: ReactNode
  /** The content has all of the page, and the bar lies over it. */
  hasFloatingBar?: boolean
  children: ReactNode
}) {
  return (
    <Box sx={[pageStyle, hasFloatingBar && floatingBarStyle]}>
      <AppScaffold fixed title={title} actions={actions}>
        {children}
      </AppScaffold>
    </Box>
  )
}

const pageStyle = {
  height: '100%',
  colorScheme: 'dark',
  color: white(1),
  backgroundColor: black(1),
  '& header': { color: 'inherit', backgroundColor: 'transparent', boxShadow: 'none' },
  '& header .MuiIconButton-root': { color: 'inherit' },
}

const floatingBarStyle = {
  '& header': {
    position: 'absolute',
    insetInline: 0,
    top: 0,
    background: `linear-gradient(${black(0.6)}, ${black(0)})`,
    pointerEvents: 'none',
    '& button': { pointerEvents: 'auto' },
  },
}
