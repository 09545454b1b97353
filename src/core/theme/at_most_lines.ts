/** Styles for a text that is cut off with "…" after so many lines. */
export const atMostLines = (count: number) =>
  ({
    display: '-webkit-box',
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: count,
    overflow: 'hidden',
    // Ignores line breaks, because empty lines would take up the space.
    whiteSpace: 'normal',
  }) as const
