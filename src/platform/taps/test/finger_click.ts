/** For tests: the click of a finger, wherever it comes down. One that a script makes by itself has no device. */
export const fingerClick = (place: { clientX?: number; clientY?: number } = {}): MouseEvent =>
  new MouseEvent('click', {
    ...place,
    detail: 1,
    bubbles: true,
    cancelable: true,
    sourceCapabilities: new InputDeviceCapabilities({ firesTouchEvents: true }),
  })
