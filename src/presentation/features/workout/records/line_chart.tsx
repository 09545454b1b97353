import ChevronLeftRounded from '@mui/icons-material/ChevronLeftRounded'
import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, IconButton, type Theme, Typography } from '@mui/material'
import { type KeyboardEvent, type PointerEvent, useEffect, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { directionIn } from '@/core/theme/text_direction'
import type { MeasurementPoint } from '@/domain/workout/records/body_measurement'
import { keepTouches } from '@/platform/taps/keep_touches'
import { useElementWidth } from '@/presentation/shared/layout/use_element_width'
import { chartHeight, chartMargins, findNearest, layOutLine } from './line_layout'

interface LineChartProps {
  /** At least one point, the earliest first. */
  points: readonly MeasurementPoint[]
  writeValue: (value: number) => string
  /** Writes a value for the scale, without its unit. */
  writeLevel: (value: number) => string
  writeDate: (date: Date) => string
}

/** A line chart of values over time, from left to right in every language. The selected point is written below it. */
export function LineChart({ points, writeValue, writeLevel, writeDate }: LineChartProps) {
  const translate = useTranslate()
  const [box, width] = useElementWidth<HTMLDivElement>()
  useEffect(() => keepTouches(box.current), [box])
  // When the points change, the last one is selected again.
  const [chosen, setChosen] = useState<{ points: typeof points; index: number } | null>(null)
  const last = points.length - 1
  const selected = chosen?.points === points ? chosen.index : last
  const choose = (index: number) => setChosen({ points, index: Math.max(0, Math.min(last, index)) })
  const { spots, levels } = layOutLine(points, width)
  const point = points[selected]
  const caption = point && `${writeDate(point.date)} · ${writeValue(point.value)}`

  const pointAt = ({ clientX, currentTarget }: PointerEvent<HTMLElement>) =>
    choose(findNearest(points, clientX - currentTarget.getBoundingClientRect().left, width))
  const step = (event: KeyboardEvent) => {
    const way = { ArrowLeft: -1, ArrowRight: 1 }[event.key]
    if (way) choose(selected + way)
  }
  return (
    <LeftToRight>
      <Box
        ref={box}
        role="slider"
        tabIndex={0}
        aria-label={translate.get('workout.progress.title')}
        aria-valuemin={0}
        aria-valuemax={last}
        aria-valuenow={selected}
        aria-valuetext={caption}
        onPointerDown={pointAt}
        onPointerMove={pointAt}
        onKeyDown={step}
        sx={chartStyle}
      >
        {width > 0 && (
          <svg width={width} height={chartHeight} aria-hidden>
            {levels.map(({ y }) => (
              <line
                key={y}
                className="level"
                x1={chartMargins.left}
                x2={width - chartMargins.right}
                y1={y}
                y2={y}
              />
            ))}
            <polyline className="line" points={spots.map(({ x, y }) => `${x},${y}`).join(' ')} />
            {spots.map(({ x, y }, index) => (
              <circle key={x} className="point" cx={x} cy={y} r={index === selected ? 5 : 2.5} />
            ))}
          </svg>
        )}
        {levels.map(({ y, value }) => (
          <span key={y} className="value" style={{ top: y }}>
            {writeLevel(value)}
          </span>
        ))}
        <span className="first day">{points[0] && writeDate(points[0].date)}</span>
        {last > 0 && <span className="last day">{points[last] && writeDate(points[last].date)}</span>}
      </Box>
      <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'center', gap: '8px' }}>
        <IconButton
          aria-label={translate.get('workout.progress.previous')}
          disabled={selected < 1}
          onClick={() => choose(selected - 1)}
        >
          <ChevronLeftRounded />
        </IconButton>
        <Typography
          variant="titleSmall"
          component="p"
          role="status"
          dir={directionIn(translate.language)}
          sx={{ textAlign: 'center' }}
        >
          {caption}
        </Typography>
        <IconButton
          aria-label={translate.get('workout.progress.next')}
          disabled={selected >= last}
          onClick={() => choose(selected + 1)}
        >
          <ChevronRightRounded />
        </IconButton>
      </Box>
    </LeftToRight>
  )
}

const { left, right, bottom } = chartMargins

const chartStyle = ({ roles }: Theme) => ({
  position: 'relative' as const,
  height: chartHeight,
  // Vertical swipes scroll the page, horizontal ones move the selection.
  touchAction: 'pan-y',
  userSelect: 'none',
  cursor: 'pointer',
  '& .level': { stroke: roles.outlineVariant },
  '& .line': { fill: 'none', stroke: roles.primary, strokeWidth: 2, strokeLinejoin: 'round' },
  '& .point': { fill: roles.primary },
  '& span': {
    position: 'absolute' as const,
    overflow: 'hidden',
    fontSize: '0.75rem',
    lineHeight: 1.2,
    whiteSpace: 'nowrap',
    textOverflow: 'ellipsis',
    color: roles.onSurfaceVariant,
  },
  '& .value': { left: 0, width: left - 6, translate: '0 -50%', textAlign: 'right' },
  '& .day': { top: chartHeight - bottom + 10, maxWidth: `calc((100% - ${left + right}px) / 2)` },
  '& .first': { left },
  '& .last': { right },
})
