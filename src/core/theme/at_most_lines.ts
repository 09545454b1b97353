/** Styles of a text that may take so many lines; a longer one ends there with "…". */
export const atMostLines = (count: number) =>
  ({
    display: '-webkit-box',
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: count,
    overflow: 'hidden',
  }) as const
