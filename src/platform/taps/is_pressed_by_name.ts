/**
 * Whether a click comes from a keyboard, a screen reader or a switch. Their users choose an element by its name,
 * wherever it is on the screen, and cannot press and hold. The click of a screen reader has the same `detail` as a
 * finger's, but no device.
 */
export const isPressedByName = ({ detail, sourceCapabilities }: MouseEvent): boolean =>
  detail === 0 || sourceCapabilities === null
