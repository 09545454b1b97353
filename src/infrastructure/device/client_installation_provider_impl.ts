import {
  type ClientInstallation,
  ClientInstallationProvider,
} from '@/domain/device/client_installation_provider'
import type { DeviceInfoProvider } from '@/domain/device/device_info_provider'
import { onceDone } from '@/platform/promises/once_done'
import type { SecureStorage } from '@/platform/secure_storage/secure_storage'

const idKey = 'auth_installation_uuid_v1'
const longestText = 160

export class ClientInstallationProviderImpl extends ClientInstallationProvider {
  readonly load = onceDone(() => this.read())

  constructor(
    private readonly storage: SecureStorage,
    private readonly device: DeviceInfoProvider,
  ) {
    super()
  }

  private async read(): Promise<ClientInstallation> {
    const installationId = await this.getId()
    const { platform, manufacturer, model, osVersion } = await this.device.load()
    return {
      installationId,
      clientApp: 'web',
      platform,
      deviceName: `${manufacturer} ${model}`.trim().slice(0, longestText),
      osVersion: osVersion.slice(0, longestText),
    }
  }

  private async getId(): Promise<string> {
    // `readIntact` returns null for an id that can never be decrypted again. The device then gets a new one, so that
    // users can still sign in.
    const { [idKey]: stored } = await this.storage.readIntact([idKey])
    if (stored) return stored
    const id = crypto.randomUUID()
    await this.storage.write(idKey, id)
    return id
  }
}
