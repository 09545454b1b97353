import AccountTreeOutlined from '@mui/icons-material/AccountTreeOutlined'
import EditOutlined from '@mui/icons-material/EditOutlined'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import ViewAgendaOutlined from '@mui/icons-material/ViewAgendaOutlined'
import { Box, Button, IconButton, Typography } from '@mui/material'
import { memo, type ReactNode } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import { useTranslate } from '@/core/texts/translate'
import type { ColorRole, ColorRoles } from '@/core/theme/color_roles'
import type { SectionPath } from '@/domain/workout/programs/program_edits'
import { weekdayKey } from '@/domain/workout/programs/program_schedule'
import {
  stageCount,
  type WorkoutBlock,
  type WorkoutProgramSession,
  type WorkoutSection,
  type WorkoutSet,
} from '@/domain/workout/programs/program_tree'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { TrainingRouteBuilder } from '../routing/training_route_builder'
import { formatWorkoutDuration } from './format_workout_duration'
import { PrescribedRow } from './prescribed_row'
import type { PreviewLine } from './preview_lines'
import { WorkoutSetCard, WorkoutSetCardRow } from './workout_set_card'
import { WorkoutTag } from './workout_tag'

/** Adds buttons to the preview of a program that is being written. */
export interface EditPreviewed {
  onEditSession?: (sessionId: string) => void
  onEditSection?: (path: SectionPath) => void
}

interface ProgramPreviewLineProps extends EditPreviewed {
  line: PreviewLine
  /** Whether sessions show their weekday, which only counts in weekly programs. */
  isWeekly: boolean
}

export const ProgramPreviewLine = memo(function ProgramPreviewLine({
  line,
  isWeekly,
  onEditSession,
  onEditSection,
}: ProgramPreviewLineProps) {
  const translate = useTranslate()
  const content = () => {
    switch (line.kind) {
      case 'session':
        return (
          <>
            <SessionHead
              session={line.session}
              place={line.place}
              isWeekly={isWeekly}
              onEdit={onEditSession}
            />
            <DemoButton session={line.session} />
          </>
        )
      case 'section': {
        const { session, section, place } = line
        const edit = onEditSection && (() => onEditSection([session.id, section.id]))
        return <SectionHead section={section} place={place} onEdit={edit} />
      }
      case 'block':
        return <BlockHead block={line.block} place={line.place} />
      case 'set':
        return <PreviewedSet set={line.set} place={line.place} />
      case 'empty':
        return (
          <Typography
            variant="bodySmall"
            sx={({ roles }) => ({ padding: '8px', color: roles.onSurfaceVariant })}
          >
            {translate.get(line.text)}
          </Typography>
        )
    }
  }
  return <Framed line={line}>{content()}</Framed>
})

const frames: readonly { color: ColorRole; radius: number }[] = [
  { color: 'surfaceContainerLow', radius: 20 },
  { color: 'surfaceContainer', radius: 16 },
  { color: 'surfaceContainerLow', radius: 14 },
]

/** Draws the line's piece of the frames around it: the session's, the section's and the block's. */
function Framed({ line, children }: { line: PreviewLine; children: ReactNode }) {
  const begins = line.kind !== 'set' && line.kind !== 'empty'
  let framed = children
  for (const [level, { color, radius }] of [...frames.entries()].slice(0, line.depth).reverse()) {
    const isFirst = begins && level === line.depth - 1
    const isLast = level >= line.depth - line.ends
    const [top, bottom] = [isFirst ? radius : 0, isLast ? radius : 0]
    framed = (
      <Box
        sx={({ roles }) => ({
          // Keeps the margins of the content inside the frame.
          display: 'flow-root',
          marginTop: isFirst && level > 0 ? '8px' : 0,
          paddingInline: '8px',
          paddingBottom: isLast ? '8px' : 0,
          borderRadius: `${top}px ${top}px ${bottom}px ${bottom}px`,
          backgroundColor: roles[color],
        })}
      >
        {framed}
      </Box>
    )
  }
  const isEndOfSession = line.ends === line.depth
  return <div style={{ paddingBottom: isEndOfSession ? 14 : 0 }}>{framed}</div>
}

interface SessionHeadProps {
  session: WorkoutProgramSession
  place: number
  isWeekly: boolean
  onEdit?: (sessionId: string) => void
}

function SessionHead({ session, place, isWeekly, onEdit }: SessionHeadProps) {
  const translate = useTranslate()
  return (
    <Box sx={({ roles }) => ({ ...bandStyle, backgroundColor: bandColor(roles) })}>
      <Box
        sx={({ roles }) => ({ ...numberStyle, backgroundColor: roles.secondary, color: roles.onSecondary })}
      >
        {formatNumber(place + 1, translate.language)}
      </Box>
      <Box sx={{ flex: 1, minWidth: 0, textAlign: 'left' }}>
        <WrittenText variant="titleMedium" component="h3" sx={nameStyle}>
          {session.name.trim() || translate.get('workout.preview.unnamed_session')}
        </WrittenText>
        {isWeekly && session.dayOfWeek !== null && (
          <WorkoutTag text={translate.getByName(weekdayKey(session.dayOfWeek))} />
        )}
      </Box>
      {onEdit && (
        <IconButton
          aria-label={translate.get('workout.preview.edit_session')}
          onClick={() => onEdit(session.id)}
        >
          <EditOutlined />
        </IconButton>
      )}
    </Box>
  )
}

/** Opens a demonstration of the session, which runs as it will for an athlete. */
function DemoButton({ session }: { session: WorkoutProgramSession }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const routes = useService(TrainingRouteBuilder)
  return (
    <Button
      variant="filled"
      disabled={stageCount(session) === 0}
      startIcon={<PlayArrowRounded />}
      onClick={() => navigator.push(() => routes.buildDemo(session))}
      sx={{ margin: '12px 8px 4px' }}
    >
      {translate.get('workout.demo.open')}
    </Button>
  )
}

interface SectionHeadProps {
  section: WorkoutSection
  place: number
  onEdit?: () => void
}

function SectionHead({ section, place, onEdit }: SectionHeadProps) {
  const translate = useTranslate()
  const { name, restAfterSectionSeconds: rest } = section
  return (
    <Box sx={lineStyle}>
      <ViewAgendaOutlined color="primary" sx={{ fontSize: 18 }} />
      <WrittenText variant="titleSmall" component="h4" sx={{ ...nameStyle, flex: '1 1 96px' }}>
        {name.trim() ||
          `${translate.get('workout.preview.section')} ${formatNumber(place + 1, translate.language)}`}
      </WrittenText>
      {rest > 0 && (
        <WorkoutTag
          text={translate.get('workout.builder.rest_summary', {
            time: formatWorkoutDuration(rest, translate.language),
          })}
        />
      )}
      {onEdit && (
        <IconButton size="small" aria-label={translate.get('workout.preview.edit_section')} onClick={onEdit}>
          <EditOutlined sx={{ fontSize: 18 }} />
        </IconButton>
      )}
    </Box>
  )
}

function BlockHead({ block, place }: { block: WorkoutBlock; place: number }) {
  const translate = useTranslate()
  const name = block.name?.trim() || translate.get('workout.block.custom')
  const rests = [
    ['workout.block.rest_rounds', block.restAfterRoundSeconds],
    ['workout.block.rest_after_group', block.restAfterGroupSeconds],
  ] as const
  return (
    <Box sx={lineStyle}>
      <AccountTreeOutlined color="primary" sx={{ fontSize: 18 }} />
      <WrittenText variant="titleSmall" component="h5" sx={nameStyle}>
        {`${name} ${formatNumber(place + 1, translate.language)}`}
      </WrittenText>
      <WorkoutTag text={translate.get('workout.builder.rounds_summary', { n: block.roundsCount })} />
      {rests.map(
        ([key, seconds]) =>
          seconds > 0 && (
            <WorkoutTag
              key={key}
              maxWidth={null}
              text={`${translate.get(key)}: ${formatWorkoutDuration(seconds, translate.language)}`}
            />
          ),
      )}
    </Box>
  )
}

function PreviewedSet({ set, place }: { set: WorkoutSet; place: number }) {
  const translate = useTranslate()
  return (
    <Box sx={{ marginTop: '8px' }}>
      <WorkoutSetCard title={translate.get('workout.program.set_name', { n: place + 1 })}>
        {set.rows.map((row, at) => (
          <WorkoutSetCardRow key={row.id}>
            <PrescribedRow row={row} place={at} total={set.rows.length} />
          </WorkoutSetCardRow>
        ))}
      </WorkoutSetCard>
    </Box>
  )
}

const bandColor = (roles: ColorRoles) =>
  `color-mix(in srgb, ${roles.secondaryContainer} 30%, ${roles.surfaceContainer})`

/** The band at the top of a session, across the whole width of its frame. */
const bandStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: '12px',
  marginInline: '-8px',
  padding: '14px 16px',
  borderRadius: '20px 20px 0 0',
} as const
const numberStyle = {
  display: 'grid',
  placeItems: 'center',
  flex: 'none',
  width: 36,
  height: 36,
  borderRadius: '50%',
  fontWeight: 700,
} as const
const nameStyle = { minWidth: 0, fontWeight: 700, overflowWrap: 'anywhere' } as const
const lineStyle = {
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  gap: '6px 8px',
  padding: '10px 4px 2px',
} as const
