import { Box, Typography } from '@mui/material'
import type { ReactNode } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { type UserWorkspace, workspaceName } from '@/domain/workspace/user_workspace'

interface DashboardTitleProps {
  caption: string
  workspace: UserWorkspace
  /** Shown beside the title. */
  action?: ReactNode
}

export function DashboardTitle({ caption, workspace, action }: DashboardTitleProps) {
  const { language } = useTranslate()
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', flexWrap: 'wrap', gap: '12px' }}>
      <Box sx={{ flex: '1 1 8rem', minWidth: 0 }}>
        <Typography
          variant="labelMedium"
          component="p"
          sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
        >
          {caption}
        </Typography>
        <Typography variant="headlineSmall" component="h2" sx={{ fontWeight: 800 }}>
          {workspaceName(workspace, language)}
        </Typography>
      </Box>
      {action}
    </Box>
  )
}
