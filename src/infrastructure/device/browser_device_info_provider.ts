import { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { type DeviceSnapshot, parseClientPlatform, unknownDevice } from '@/domain/device/device_snapshot'

/** Information about the device that Chromium provides. It is missing in TypeScript's DOM library. */
interface UserAgentData {
  readonly platform: string
  getHighEntropyValues(hints: readonly string[]): Promise<{ platformVersion?: string; model?: string }>
}

export class BrowserDeviceInfoProvider extends DeviceInfoProvider {
  current: DeviceSnapshot = unknownDevice

  constructor(private readonly browser: { language: string; userAgentData?: UserAgentData } = navigator) {
    super()
  }

  async load(): Promise<DeviceSnapshot> {
    const { language, userAgentData } = this.browser
    // Chromium names the operating system even if it reveals no details.
    this.current = {
      ...unknownDevice,
      locale: languageOf(language),
      platform: parseClientPlatform(userAgentData?.platform ?? ''),
      model: userAgentData?.platform || unknownDevice.model,
    }
    const details = await userAgentData?.getHighEntropyValues(['platformVersion', 'model']).catch(() => null)
    const { osVersion, model } = this.current
    // A device without a model, such as a desktop computer, keeps the name of its system.
    this.current = {
      ...this.current,
      osVersion: details?.platformVersion || osVersion,
      model: details?.model || model,
    }
    return this.current
  }
}

/** Returns "fa" for "fa-IR". */
function languageOf(tag: string): string {
  return (
    tag
      .split(/[_.@-]/)[0]
      ?.trim()
      .toLowerCase() || 'en'
  )
}
