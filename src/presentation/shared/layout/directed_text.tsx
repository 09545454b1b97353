import { Fragment, type ReactNode } from 'react'
import { type Direction, directionOf, readLines } from '@/core/theme/text_direction'
import { splitNumbers } from '@/core/theme/written_numbers'

interface DirectedTextProps {
  children: string
  /** Its lines stand beside each other. */
  isOneLine?: boolean
  /** For lines that hold more than words and numbers. */
  renderLine?: (line: string, direction: Direction | undefined) => ReactNode
}

/**
 * What people have written, for an element with `dir="auto"`: each line runs as it was meant. Elements say so, no
 * characters, so that what is copied is what was typed.
 */
export function DirectedText({
  children,
  isOneLine = false,
  renderLine = renderNumbers,
}: DirectedTextProps): ReactNode {
  const lines = readLines(isOneLine ? children.trim() : children)
  const areBeside = isOneLine && lines.length > 1
  return lines.map(({ text, direction }, index) => {
    // The browser goes by the first letter.
    const isMarked = direction && (areBeside ? index === 0 : directionOf(text.charAt(0)) !== direction)
    // They have no other identity than their places.
    const key = index
    return (
      <Fragment key={key}>
        {index > 0 && (areBeside ? ' ' : '\n')}
        {isMarked && <span data-runs={direction} />}
        {areBeside ? <bdi dir={direction}>{renderLine(text, direction)}</bdi> : renderLine(text, direction)}
      </Fragment>
    )
  })
}

/** Words, with numbers that keep their order. */
export function renderNumbers(words: string, direction: Direction | undefined): ReactNode {
  return splitNumbers(words, direction).map(({ text, runs }, index) => {
    const key = index
    if (!runs) return text
    if (runs === 'apart') {
      return (
        <bdo key={key} dir="ltr">
          {text}
        </bdo>
      )
    }
    return (
      <Fragment key={key}>
        <span data-runs="ltr" />
        {text}
      </Fragment>
    )
  })
}
