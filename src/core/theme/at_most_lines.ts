/** Styles of a text that may take so many lines; a longer one ends there with "…". */
export const atMostLines = (count: number) =>
  ({
    display: '-webkit-box',
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: count,
    overflow: 'hidden',
  }) as const

/**
 * Styles of a text that may mix languages, in one line. It wraps, and what follows is hidden: in a line that goes on
 * beyond its end, the Persian words after an English one would show their last ones only.
 */
export const firstLine = { ...atMostLines(1), overflowWrap: 'anywhere' } as const
