import { Fragment, type ReactNode } from 'react'
import { type Direction, directionOf, readLines } from '@/core/theme/text_direction'
import { splitNumbers } from '@/core/theme/written_numbers'

interface DirectedTextProps {
  children: string
  /** Shows all lines in a single one. */
  isOneLine?: boolean
  /** For lines that contain more than words and numbers, such as links. */
  renderLine?: (line: string, direction: Direction | undefined) => ReactNode
}

/**
 * Shows a text that people have written, inside an element with `dir="auto"`. Each line gets the direction in which it
 * is meant to be read. Elements and CSS set the direction, not characters in the text, so that a copy is exactly what
 * was typed.
 */
export function DirectedText({
  children,
  isOneLine = false,
  renderLine = renderNumbers,
}: DirectedTextProps): ReactNode {
  const lines = readLines(isOneLine ? children.trim() : children)
  const areBeside = isOneLine && lines.length > 1
  return lines.map(({ text, direction }, index) => {
    // Browsers take the direction of a line from its first letter. If the line begins with a letter of the right
    // direction, no mark is needed.
    const isMarked = direction && (areBeside ? index === 0 : directionOf(text.charAt(0)) !== direction)
    // Lines have no other identity than their position.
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

/** Keeps the order of numbers such as "4×10", which browsers would reverse beside Persian words. */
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
