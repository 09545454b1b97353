/**
 * Whether a keyboard, a screen reader or a switch has made the click. They press what they have named, wherever it
 * stands, and can hold nothing. The press of a screen reader counts like that of a finger, but has no device behind it.
 */
export const isPressedByName = ({ detail, sourceCapabilities }: MouseEvent): boolean =>
  detail === 0 || sourceCapabilities === null
