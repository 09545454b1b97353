/** What Chromium tells of the device behind an event and TypeScript's page library leaves out. */
interface UIEvent {
  /** Null where nobody has touched or clicked anything: for the presses of keyboards, screen readers and scripts. */
  readonly sourceCapabilities: InputDeviceCapabilities | null
}

interface UIEventInit {
  sourceCapabilities?: InputDeviceCapabilities | null
}

declare class InputDeviceCapabilities {
  constructor(abilities: { firesTouchEvents: boolean })
}
