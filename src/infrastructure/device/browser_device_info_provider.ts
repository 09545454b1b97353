import { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { type DeviceSnapshot, parseClientPlatform, unknownDevice } from '@/domain/device/device_snapshot'

/** What Chromium tells about its device; TypeScript does not know it yet. */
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
    // A browser that keeps the details to itself still names the system.
    this.current = {
      ...unknownDevice,
      locale: languageOf(language),
      platform: parseClientPlatform(userAgentData?.platform ?? ''),
      model: userAgentData?.platform || unknownDevice.model,
    }
    const details = await userAgentData?.getHighEntropyValues(['platformVersion', 'model']).catch(() => null)
    const { osVersion, model } = this.current
    // Only phones have a model.
    this.current = {
      ...this.current,
      osVersion: details?.platformVersion || osVersion,
      model: details?.model || model,
    }
    return this.current
  }
}

/** "fa" of "fa-IR". */
function languageOf(tag: string): string {
  return (
    tag
      .split(/[_.@-]/)[0]
      ?.trim()
      .toLowerCase() || 'en'
  )
}
