/** Chromium's information about the device behind an event, which is missing in TypeScript's DOM library. */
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
