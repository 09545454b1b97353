/** Styles of a text that may take so many lines; a longer one ends there with "…". */
export const atMostLines = (count: number) =>
  ({
    display: '-webkit-box',
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: count,
    overflow: 'hidden',
    // Lines that somebody has left empty would take the room.
    whiteSpace: 'normal',
  }) as const
