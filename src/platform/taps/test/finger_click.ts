/** Returns a finger's click, for tests. A script's own click has no device, and would count as a screen reader's. */
export const fingerClick = (place: { clientX?: number; clientY?: number } = {}): MouseEvent =>
  new MouseEvent('click', {
    ...place,
    detail: 1,
    bubbles: true,
    cancelable: true,
    sourceCapabilities: new InputDeviceCapabilities({ firesTouchEvents: true }),
  })
