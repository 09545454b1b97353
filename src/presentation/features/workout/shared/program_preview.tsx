import AccountTreeOutlined from '@mui/icons-material/AccountTreeOutlined'
import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import EditOutlined from '@mui/icons-material/EditOutlined'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import FormatListBulletedRounded from '@mui/icons-material/FormatListBulletedRounded'
import FormatListNumberedRounded from '@mui/icons-material/FormatListNumberedRounded'
import MenuBookOutlined from '@mui/icons-material/MenuBookOutlined'
import RepeatRounded from '@mui/icons-material/RepeatRounded'
import { Box, IconButton, Typography } from '@mui/material'
import { type ReactNode, useMemo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import { countMovements, rowsOf } from '@/domain/workout/programs/program_tree'
import type { ProgramContent } from '@/domain/workout/programs/workout_program'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { LongList } from '@/presentation/shared/lists/long_list'
import { describeSchedule } from './describe_schedule'
import { layOutPreview } from './preview_lines'
import { type EditPreviewed, ProgramPreviewLine } from './program_preview_line'
import { WorkoutTag } from './workout_tag'

export interface ProgramPreviewProps extends EditPreviewed {
  program: ProgramContent
  /** What a coach can learn from this program. */
  note?: string
  onEditProgram?: () => void
  /** Shown above the program, and scrolls with it. */
  top?: ReactNode
}

/**
 * Shows a program with all its sessions, down to the rows, however large it is. Fills its container and scrolls by
 * itself.
 */
export function ProgramPreview({ program, note, onEditProgram, top, ...edit }: ProgramPreviewProps) {
  const translate = useTranslate()
  const lines = useMemo(() => layOutPreview(program.sessions), [program.sessions])
  const head = (
    <Box sx={{ display: 'grid', gap: '12px', paddingBottom: '14px' }}>
      {top}
      {note && <LearningNote>{note}</LearningNote>}
      <ProgramHead program={program} onEdit={onEditProgram} />
      {lines.length === 0 && (
        <AppFormCard>
          <Typography sx={{ textAlign: 'center' }}>{translate.get('workout.preview.empty')}</Typography>
        </AppFormCard>
      )}
    </Box>
  )
  return (
    <LongList items={lines} keyOf={({ key }) => key} head={head}>
      {(line) => <ProgramPreviewLine line={line} isWeekly={program.scheduleType === 'Weekly'} {...edit} />}
    </LongList>
  )
}

function LearningNote({ children }: { children: string }) {
  const translate = useTranslate()
  return (
    <Box
      sx={({ roles }) => ({
        padding: '16px',
        borderRadius: '16px',
        backgroundColor: roles.secondaryContainer,
        color: roles.onSecondaryContainer,
      })}
    >
      <Typography variant="titleSmall" sx={noteTitleStyle}>
        <MenuBookOutlined />
        {translate.get('workout.samples.badge')}
      </Typography>
      <Typography variant="bodyMedium">{children}</Typography>
    </Box>
  )
}

const noteTitleStyle = { display: 'flex', alignItems: 'center', gap: '8px', marginBottom: '8px' } as const

/** The program's name, description and schedule, and how many parts it has. */
function ProgramHead({ program, onEdit }: { program: ProgramContent; onEdit?: () => void }) {
  const translate = useTranslate()
  const { sessions } = program
  const counts = useMemo(() => countParts(sessions), [sessions])
  const description = program.description.trim()
  return (
    <Box
      sx={({ roles }) => ({
        padding: '16px',
        borderRadius: '24px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'start', gap: '8px', marginBottom: '16px' }}>
        <Box sx={{ display: 'flex', flex: '1 1 240px', minWidth: 0, alignItems: 'center', gap: '12px' }}>
          <IconBadge icon={FitnessCenterRounded} size={46} radius={15} />
          <Box sx={{ minWidth: 0, textAlign: 'left' }}>
            <WrittenText variant="titleLarge" component="h2" sx={titleStyle}>
              {program.name.trim() || translate.get('workout.preview.untitled')}
            </WrittenText>
            {description && (
              <WrittenText variant="bodyMedium" sx={descriptionStyle}>
                {description}
              </WrittenText>
            )}
          </Box>
        </Box>
        {onEdit && (
          <IconButton
            aria-label={translate.get('workout.preview.edit_program')}
            onClick={onEdit}
            sx={({ roles }) => ({ backgroundColor: roles.secondaryContainer })}
          >
            <EditOutlined />
          </IconButton>
        )}
      </Box>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
        <Fact
          icon={CalendarMonthOutlined}
          text={translate.get('workout.program.sessions_count', { n: sessions.length })}
        />
        <Fact
          icon={FitnessCenterRounded}
          text={translate.get('workout.preview.movements', { n: counts.movements })}
        />
        <Fact
          icon={AccountTreeOutlined}
          text={translate.get('workout.builder.groups_summary', { n: counts.blocks })}
        />
        <Fact
          icon={FormatListNumberedRounded}
          text={translate.get('workout.preview.sets', { n: counts.sets })}
        />
        <Fact
          icon={FormatListBulletedRounded}
          text={translate.get('workout.preview.rows', { n: counts.rows })}
        />
        <Fact icon={RepeatRounded} text={describeSchedule(translate, program)} />
      </Box>
    </Box>
  )
}

function countParts(sessions: ProgramContent['sessions']) {
  const blocks = sessions.flatMap(({ sections }) => sections.flatMap((section) => section.blocks))
  const rows = sessions.flatMap(rowsOf)
  return {
    movements: countMovements(rows),
    blocks: blocks.length,
    sets: blocks.reduce((sum, { sets }) => sum + sets.length, 0),
    rows: rows.length,
  }
}

function Fact({ icon, text }: { icon: typeof RepeatRounded; text: string }) {
  return <WorkoutTag icon={icon} text={text} maxWidth={null} />
}

const titleStyle = { fontWeight: 700, overflowWrap: 'anywhere' } as const
const descriptionStyle = {
  ...atMostLines(2),
} as const
