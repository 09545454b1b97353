import { Box } from '@mui/material'
import type { ReactNode } from 'react'
import { black, white } from '@/core/theme/colors'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'

/** The frame of a page for pictures and videos, which is dark even in the light theme. */
export function BlackPage({
  title,
  actions,
  children,
}: {
  title: ReactNode
  actions?: ReactNode
  children: ReactNode
}) {
  return (
    <Box className="always-dark" sx={pageStyle}>
      <AppScaffold fixed title={title} actions={actions}>
        {children}
      </AppScaffold>
    </Box>
  )
}

const pageStyle = {
  height: '100%',
  color: white(1),
  backgroundColor: black(1),
  '& header': { color: 'inherit', backgroundColor: 'transparent', boxShadow: 'none' },
  '& header .MuiIconButton-root': { color: 'inherit' },
}
